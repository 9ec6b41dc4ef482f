/*
 * Chooses which section fits the item that an ItemInfoPanel shows, and handles the buttons in it.
 * UpdateView must run first, because it stores the panel from which EachFrame and the click
 * handlers read the item and its state anew. While the upgrading section is shown, EachFrame
 * renews the countdown and asks ItemProgress to end the upgrade once its time is over. The click
 * handlers do nothing if the item has no next level by then; otherwise they open the popup, start
 * a video or pay.
 */
#include "game/menu/upgrades/upgrade_panel.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/platform/ads_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/rewarded_video.h"

namespace {

template <class Item>
constexpr bool kNeedsSkill = std::is_same_v<Item, GunInitSettings>;  // only weapons

// Collects the data for the next level. What the player has is limited to what is needed.
template <class Item, class State, class Upgrade>
PopupUpgradeData DataOf(const Item& item, const State& state, const Upgrade& next) {
  using Gear = GearOf<Item>;
  const auto& progress = Own::Profile()->Progress;
  PopupUpgradeData data;
  data.MaxScore = std::max(Gear::SkillFor(next), 1);
  // Since this is limited to MaxScore, equality of the two means that there is enough: with a
  // skill of 40 and a need of 30, both are 30. The same holds for kits and parts.
  data.CurrentScore = std::min(Gear::Skill(state), data.MaxScore);
  data.MaxSets = Gear::KitsFor(next);
  data.NumSets = std::min(Gear::Kits(progress), data.MaxSets);
  data.MaxParts = next.Parts;
  data.NumParts = std::min(progress.Parts, data.MaxParts);
  data.Time = next.TimeToUpgrade;
  data.UpgradeNowPrice = next.UpgradeNowPrice;
  // Only the level is set, and the other fields keep their defaults. If the rating is 120 now and
  // 135 one level higher, ValueTo is 15.
  State raised;
  raised.UpgradeLevel = state.UpgradeLevel + 1;
  data.ValueTo = Gear::Rating(item, raised) - Gear::Rating(item, state);
  return data;
}

// Once the time is over, the upgrade ends by itself, as soon as the server has confirmed that. Until then,
// neither a video nor Golds could shorten it.
template <class Panel>
void EnableButtons(Panel& panel, const ItemProgress::Id& id, const BaseItemState& state, int price) {
  const bool isOver = ItemProgress::IsOver(state.Timestamp);
  panel.AccelerateForFreeButton->interactable = !isOver;
  // Without IsBeingPaid, EachFrame would enable the button again right after
  // OnUpgradeNowButtonClick has disabled it.
  panel.UpgradeNowButton->interactable = !isOver && CanPressPrice(price) && !ItemProgress::IsBeingPaid(id);
}

}

template <class Gear>
void UpgradePanel<Gear>::WhenEnabled() {
  AdsManager::Instance()->OnRewardedVideoIsNotReady.Hear(this, &UpgradePanel::OnRewardedVideoIsNotReady);
}

template <class Gear>
void UpgradePanel<Gear>::ShowSection(const Ref<SceneObject>& section) {
  for (const auto* one : {&progressSection, &readySection, &upgradingSection, &maximumUpgradeLevel})
    (*one)->SetActive(*one == section);
}

// Checks for a trial or a missing next level first, then for a running upgrade, and only then for
// what the player has. The early returns rely on canUpgrade having been reset to false.
template <class Gear>
void UpgradePanel<Gear>::UpdateView(ItemInfoPanel<Gear>& panel) {
  curInfoPanel = &panel;
  canUpgrade = false;
  // The panel must show an item and have a state for it, as both are dereferenced without a test.
  const auto& item = *panel.Shown();
  const auto state = panel.CurrentState();
  const bool isOnTrial = state->TrialTimestamp > 0;
  const auto* next = isOnTrial ? nullptr : NextUpgrade(item, *state);
  // An item without upgrades, or with a negative level, gets no section at all instead of the note
  // about the highest level.
  const bool hasLevels = !item.Upgrade.empty() && state->UpgradeLevel >= 0;
  maximumUpgradeLevel->GetBelow<LocalizationTextUI>(true)->SetLocalizationKey(
      isOnTrial ? "equipment_after_trial" : "equipment_highest_level");
  if (!next) return ShowSection(hasLevels ? maximumUpgradeLevel : Ref<SceneObject>());
  // A timestamp of 0 means that no upgrade is running.
  if (state->Timestamp != 0) return ShowRunning(*state, *next);

  const PopupUpgradeData data = DataOf(item, *state, *next);
  const bool hasSkill = data.CurrentScore == data.MaxScore;
  // For weapons, skill alone decides; missing kits or parts only become visible in the popup.
  // Armour needs everything at once, and canUpgrade stays false for it even when the ready section
  // is shown.
  canUpgrade = kNeedsSkill<typename Gear::Item> && hasSkill;
  const bool isReady =
      canUpgrade || (!kNeedsSkill<typename Gear::Item> && ItemProgress::HasAllForUpgrade(item, *state));
  ShowSection(isReady ? readySection : progressSection);
  if (progressText) progressText->text = Format("{0} / {1}", data.CurrentScore, data.MaxScore);
  for (const auto& text : {upgradeValueText, readyUpgradeValueText}) text->SetParameters(data.ValueTo);
}

template <class Gear>
template <class Upgrade>
void UpgradePanel<Gear>::ShowRunning(const BaseItemState& state, const Upgrade& next) {
  // Which buttons exist, the minutes and the price are set only here. EachFrame renews just the
  // countdown and whether the buttons can be pressed.
  ShowSection(upgradingSection);
  countDownText->text = ItemProgress::TimeLeft(state.Timestamp);
  AccelerateForFreeButton->Owner().SetActive(state.CanAccelerateForFree);
  AccelerateForFreeTitle->SetParameters(next.AccelerateForFreeTime);
  upgradeNowPriceText->text = ToText(next.UpgradeNowPrice);
  EnableButtons(*this, Gear::Id(*curInfoPanel->Shown()), state, next.UpgradeNowPrice);
}

template <class Gear>
void UpgradePanel<Gear>::EachFrame() {
  // The visible section doubles as the flag for a running upgrade, so curInfoPanel is read only
  // while that section is shown.
  const auto state = InProgress() ? curInfoPanel->CurrentState() : nullptr;
  if (!state) return;
  countDownText->text = ItemProgress::TimeLeft(state->Timestamp);
  const auto& item = *curInfoPanel->Shown();
  if (const auto* next = NextUpgrade(item, *state))
    EnableButtons(*this, Gear::Id(item), *state, next->UpgradeNowPrice);
  // This is repeated in each frame until the state or the section changes, so EndWhatIsOver has to
  // cope with repeated calls.
  if (ItemProgress::IsOver(state->Timestamp)) ItemProgress::EndWhatIsOver();
}

template <class Gear>
void UpgradePanel<Gear>::OnUpgradeButtonClick() {
  const auto& item = *curInfoPanel->Shown();
  const auto state = curInfoPanel->CurrentState();
  const auto* next = state ? NextUpgrade(item, *state) : nullptr;
  if (!next) return;
  // The data is computed at the click rather than kept from UpdateView, so the popup starts with
  // current numbers.
  ShowPopup<UpgradePopupView<Gear>>(
      [&](auto& popup) { popup.UpdateView(DataOf(item, *state, *next), *curInfoPanel); });
}

// The time earned with a video always counts for the item whose button was pressed, even if the panel shows
// another one by then.
template <class Gear>
void UpgradePanel<Gear>::OnAccelerateButtonClick() {
  const auto& item = *curInfoPanel->Shown();
  const auto state = curInfoPanel->CurrentState();
  const auto* next = state ? NextUpgrade(item, *state) : nullptr;
  if (!next) return;
  // Only the refresh depends on this panel still existing. The ID and the minutes are copied into
  // the callback below, so the time is credited even if the panel has gone.
  const Callback refresh = IfAlive(this, [this] { curInfoPanel->Refresh(); });
  const auto count = [id = ItemProgress::Id(Gear::Id(item)), minutes = next->AccelerateForFreeTime,
                      refresh](bool watched) {
    if (!watched) return;
    ItemProgress::ShortenUpgrade(id, minutes);
    refresh();
  };
  AdsManager::Instance()->ShowRewardedVideo(count);
}

template <class Gear>
void UpgradePanel<Gear>::OnRewardedVideoIsNotReady() {
  TellNoVideo();
}

template <class Gear>
void UpgradePanel<Gear>::OnUpgradeNowButtonClick() {
  const auto& item = *curInfoPanel->Shown();
  const auto state = curInfoPanel->CurrentState();
  const auto* next = state ? NextUpgrade(item, *state) : nullptr;
  if (!next || !CanPay(next->UpgradeNowPrice, "OnUpgradeNowButtonClick()")) return;
  // Disabled before the request, so that a second press doesn't start another payment while the
  // first is under way.
  UpgradeNowButton->interactable = false;
  const Callback refresh = IfAlive(this, [this] { curInfoPanel->Refresh(); });
  ItemProgress::UpgradeForGolds(Gear::Id(item), [refresh](bool isPaid) {
    if (isPaid) AnalyticsManager::Instance()->TrackPurchase("Upgrade Now");
    refresh();  // enables the button again
  });
}

// The members are defined in this file, so another kind of gear needs its own line here, or it
// won't link.
template class UpgradePanel<WeaponGear>;
template class UpgradePanel<ArmorGear>;
