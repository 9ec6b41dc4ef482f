/*
 * Shows whether the player has what the next level needs, and offers either to start the upgrade
 * or to pay or find more. UpdateView must run before a click, because starting and paying use the
 * data and the panel that it stores. A start first asks for the server's time; the answer, a
 * refused request and the failure event all lead to GoOn, which runs the stored step. Paying
 * doesn't wait for the time, and closes the popup only if it succeeds.
 */
#include "game/menu/upgrades/upgrade_popups.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/info_panel.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/upgrades/get_more_popups.h"

bool UpgradeNeed::Show(int have, int need) const {
  // Relies on the caller having limited `have` to `need`; a larger number would count as missing.
  const bool isEnough = have == need;
  count->text = Format("{0} / {1}", have, need);
  count->color = isEnough ? Look::kGood : Look::kText;
  bar->tint = isEnough ? Look::kGood : Look::kAccent;
  // With 2 of 4, the bar is half full. A need of 0 fills it and avoids a division by zero.
  bar->fill = need > 0 ? static_cast<float>(have) / static_cast<float>(need) : 1;
  return isEnough;
}

template <class Gear>
void UpgradePopupView<Gear>::WhenCreated() {
  HidingPopupView::WhenCreated();
  // The event may also come when no start is waiting; GoOn then finds whenTimeIsKnown empty and
  // does nothing.
  Own::Store().OnGetTimeChangingFailed.Add(this, &UpgradePopupView::GoOn);
}

template <class Gear>
void UpgradePopupView<Gear>::UpdateView(const PopupUpgradeData& data, ItemInfoPanel<Gear>& panel) {
  this->data = data;
  curInfoPanel = &panel;
  RatioDiffValue->text = "+ " + ToText(data.ValueTo);
  for (const auto& button : {UpgradeButton, UpgradeNowButton, FindMoreButton}) button->interactable = true;
  const bool hasAll = ShowNeeds();
  ShowLevels(hasAll);
  UpgradeButton->Owner().SetActive(hasAll);
  UpgradeNowButton->Owner().SetActive(!hasAll);
  FindMoreButton->Owner().SetActive(!hasAll);
  UpgradeNowButtonPrice->text = ToText(data.UpgradeNowPrice);
  // 135 minutes are shown as 2 hours and 15 minutes, 120 as hours only, 45 as minutes only, and 0
  // as 0 hours.
  TimeText_H->SetParameters(data.Time / 60);
  TimeText_M->SetParameters(data.Time % 60);
  TimeText_M->Owner().SetActive(data.Time % 60 > 0);
  TimeText_H->Owner().SetActive(data.Time >= 60 || data.Time == 0);
}

template <class Gear>
bool UpgradePopupView<Gear>::ShowNeeds() {
  if (const auto profile = Own::Profile()) {
    Sets.total->SetParameters(Gear::Kits(profile->Progress));
    Details.total->SetParameters(profile->Progress.Parts);
  }
  // Each need is shown before the results are combined. Calling Show within the && below would
  // leave later widgets stale once one need isn't met. Without a skill widget, skill counts as
  // met.
  const bool hasSkill = !Mastery.count || Mastery.Show(data.CurrentScore, data.MaxScore);
  const bool hasSets = Sets.Show(data.NumSets, data.MaxSets);
  const bool hasParts = Details.Show(data.NumParts, data.MaxParts);
  return hasSkill && hasSets && hasParts;
}

// Once the player has seen that the upgrade can start, the item is no longer marked for it. Looking at it
// earlier, while something is missing, doesn't count.
template <class Gear>
void UpgradePopupView<Gear>::ShowLevels(bool couldBegin) {
  const auto state = curInfoPanel->CurrentState();
  if (!state) return;
  CurrentUpgradeLevel->SetParameters(state->UpgradeLevel);
  NextUpgradeLevel->SetParameters(state->UpgradeLevel + 1);
  // Sets the new value and compares it with the old one, so saving and refreshing happen only on a
  // change. The value falls back to false if something is missing again.
  if (std::exchange(state->WaitingForUpgrade, couldBegin) == couldBegin) return;
  ItemProgress::Store(Gear::Id(*curInfoPanel->Shown()), true);
  curInfoPanel->Refresh();
}

// Each Wait(true) needs a Wait(false) later, or the buttons stay disabled and the hub keeps
// showing that something is pending.
template <class Gear>
void UpgradePopupView<Gear>::Wait(bool waits) {
  for (const auto& button : {UpgradeButton, UpgradeNowButton, FindMoreButton}) button->interactable = !waits;
  if (auto* hub = Owner().Root().template Get<MainSceneConnection>()) hub->ShowPending(waits);
}

template <class Gear>
void UpgradePopupView<Gear>::OnUpgradeButtonClick() {
  Wait(true);
  // Set before the request, so that GoOn finds the step however early the answer or the failure
  // comes.
  whenTimeIsKnown = [this] { Begin(); };
  PlayFabManager& backend = *PlayFabManager::Instance();
  if (!backend.CanGetTime() || !backend.GetTime(IfAlive(this, [this] { GoOn(); }))) GoOn();
}

template <class Gear>
void UpgradePopupView<Gear>::OnUpgradeNowButtonClick() {
  if (!CanPay(data.UpgradeNowPrice, "OnUpgradeNowButtonClick()")) return;
  Wait(true);
  // If the payment fails, the popup stays open and its buttons work again.
  ItemProgress::UpgradeForGolds(Gear::Id(*curInfoPanel->Shown()), IfAlive(this, [this](bool isPaid) {
                                  Wait(false);
                                  if (isPaid) Close();
                                }));
  // Counts the tap without waiting for the result, so failed payments are included.
  AnalyticsManager::Instance()->TrackGoldTap();
}

template <class Gear>
void UpgradePopupView<Gear>::OnFindMoreButtonClick() {
  auto* findMore = PopupManager::Instance()->GetRegisteredPopup<PopupFindMoreConsumesView>();
  if (!findMore) return;
  findMore->OnBlackMarketButtonClick();
  BuyController::IsFindMore = true;
  AnalyticsManager::Instance()->TrackFindMoreTap();
}

template <class Gear>
void UpgradePopupView<Gear>::GoOn() {
  // Emptied before the call, so that an answer and a failure event for the same click can't start
  // the upgrade twice.
  if (const auto next = std::exchange(whenTimeIsKnown, {})) next();
}

template <class Gear>
void UpgradePopupView<Gear>::Begin() {
  // Comes before the test below, so that the popup isn't left locked if the state is gone.
  Wait(false);
  if (!curInfoPanel->CurrentState()) return;
  // Passes on what the level needs, not what the player has in total.
  ItemProgress::BeginUpgrade(Gear::Id(*curInfoPanel->Shown()), data.Time, data.MaxSets, data.MaxParts);
  curInfoPanel->Refresh(true);
  Close();
}

template class UpgradePopupView<WeaponGear>;
template class UpgradePopupView<ArmorGear>;
