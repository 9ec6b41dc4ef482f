/*
 * Fills the details panel from the profile and the catalogue each time UpdateView runs. It stores
 * the selected item and the equipped one, works out the locks, then uses the item's state for the
 * values, the sub-panel and the state sign. The order matters, because later steps read the lock
 * flags and which sub-panel is active. When an upgrade or trial of the shown item ends, Refresh
 * sends it down the same path. Listeners are told last, when the panel's flags and texts are up to
 * date.
 */
#include "game/menu/equipment/info_panel.h"

#include "engine/base/text.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/framework/texts/localization.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/equipment/skins.h"
#include "game/menu/upgrades/blueprints_panel.h"
#include "game/menu/upgrades/upgrade_panel.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/item_widgets.h"

// The coloured fills also start at zero, so they show only where the white one doesn't cover them.
// With a maxValue of 50, 30 against an equipped 20 gives white 0.4 and green 0.6, while 20 against
// 30 gives white 0.4 and red 0.6.
void ItemParameter::UpdateView(float value, float inUse) {
  // The decimal sign is replaced after formatting, so a point in the format's own text changes
  // too.
  valueText->text = Replace(Format(Localization::GetValue(format, {}), value), ".",
                            Localization::GetValue("decimal_sign", {}));
  progressImage->fill = std::min(value, inUse) / maxValue;
  progressImagePlus->fill = value > inUse ? value / maxValue : 0;
  progressImageMinus->fill = value < inUse ? inUse / maxValue : 0;
}

void GeneralInfoLockedPanel::UpdateView(int level, int needed, bool inPack, bool tournamentReward) {
  // A missing level takes precedence over the pack: an item for level 8 asks a level 5 player for
  // experience, and mentions the pack only from level 8 on.
  const bool packAlone = inPack && level >= needed;
  RequiredText->SetParameters(needed);
  CurrentLevelText->SetParameters(level);
  NeedMoreEXP->SetActive(!tournamentReward && !packAlone);
  GetInPack->SetActive(packAlone);
  TournamentReward->SetActive(tournamentReward);
}

template <class Gear>
bool ItemInfoPanel<Gear>::IsTournament() {
  return Own::IsInTournament();
}

template <class Gear>
auto ItemInfoPanel<Gear>::CurrentState() const -> std::shared_ptr<State> {
  const auto profile = Own::Profile();
  return profile && shown_ ? Gear::StateFor(*profile, *shown_) : nullptr;
}

template <class Gear>
bool ItemInfoPanel<Gear>::CanUseTrial() const {
  const auto state = CurrentState();
  // Depends on the blueprints panel being active, which UpdateGeneralInfo decides, so the answer
  // fits the item only after UpdateView has run.
  return !IsTournament() && infoBlueprints->Owner().ActiveSelf() && state && state->TrialTimestamp == 0;
}

template <class Gear>
void ItemInfoPanel<Gear>::WhenEnabled() {
  ItemProgress::OnUpgradeEnded.Hear(this, &ItemInfoPanel::OnUpgradeEnded);
  ItemProgress::OnTrialEnded.Hear(this, &ItemInfoPanel::OnTrialEnded);
}

template <class Gear>
void ItemInfoPanel<Gear>::OnUpgradeEnded(const ItemProgress::Id& id) {
  if (!Shows(id)) return;
  Refresh();
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNewUpgradeLevelView>();
  if (popup && popup->UpdateFor(*CurrentState(), *shown_)) popup->Show();
}

template <class Gear>
void ItemInfoPanel<Gear>::OnTrialEnded(const ItemProgress::Id& id) {
  if (Shows(id)) Refresh();
}

template <class Gear>
bool ItemInfoPanel<Gear>::Shows(const ItemProgress::Id& id) const {
  return shown_ && id == ItemProgress::Id(Gear::Id(*shown_));
}

// A null item leaves the previous one on display. The pointers are passed by value because Refresh
// hands over the very members that are assigned here.
template <class Gear>
void ItemInfoPanel<Gear>::UpdateView(ItemPtr item, ItemPtr inUse, bool updateItems) {
  if (!item) return;
  shown_ = std::move(item);
  inUse_ = std::move(inUse);
  itemName->SetLocalizationKey(Gear::Name(*shown_));
  if (description) description->SetLocalizationKey(shown_->Description);
  rarityView->UpdateView(shown_->Rarity);
  UpdateLocks();
  if (const auto state = CurrentState()) {
    // Comes before the other steps because they use the same state and would otherwise show a
    // level that the item doesn't have.
    KeepToLastLevel(*state);
    UpdateValues(*state);
    UpdateGeneralInfo(*state);
    UpdateStates(*state);
  } else {
    Log::Warning("CurrentWeaponInfoPanel.UpdateView() can't update!");
  }
  UpdateSkins();
  OnViewUpdated.Raise(updateItems);
}

template <class Gear>
static bool IsOwned(const typename Gear::Item& item) {
  // The inventory uses catalogue ids. For guns these differ from the GunID under which the profile
  // keeps their state.
  return Own::Store().HasItemInInventoty(Gear::CatalogueId(item));
}

// Tournaments unlock all items except those from packs and prizes.
template <class Gear>
bool ItemInfoPanel<Gear>::IsLocked(const Item& item) {
  // Checked before the level, so neither a high level nor a tournament opens an item that must
  // first be owned. Owning it isn't enough outside tournaments: the level below still counts.
  // Without a profile, the level is 0.
  if ((item.InPack || item.TournamentOnly) && !IsOwned<Gear>(item)) return true;
  const auto profile = Own::Profile();
  const int level = profile ? profile->Progress.CurrentLevel : 0;
  return level < item.LevelToUnlock && !IsTournament();
}

template <class Gear>
void ItemInfoPanel<Gear>::UpdateLocks() {
  lockedInPack_ = shown_->InPack && !IsOwned<Gear>(*shown_);
  tournamentOnly_ = shown_->TournamentOnly && !IsOwned<Gear>(*shown_);
  locked_ = IsLocked(*shown_);
}

template <class Gear>
void ItemInfoPanel<Gear>::KeepToLastLevel(State& state) const {
  // UpgradeLevel is the index of the next upgrade, so the number of upgrades is itself a valid
  // level, meaning that none is left. With 5 upgrades, 5 stays and 7 becomes 5.
  const int last = static_cast<int>(shown_->Upgrade.size());
  if (state.UpgradeLevel <= last) return;
  Log::Warning(Format("state.UpgradeLevel > {0}.Upgrade.Count", Gear::kRecord));
  state.UpgradeLevel = last;
}

template <class Gear>
void ItemInfoPanel<Gear>::UpdateValues(const State& state) {
  // An item on trial is shown at its last level, whatever its own level is.
  const int level = state.TrialTimestamp != 0 ? static_cast<int>(shown_->Upgrade.size()) : state.UpgradeLevel;
  upgradeLevelText->text = ToText(level);

  const auto profile = Own::Profile();
  // The profile exists here, since the caller got the state from it. Without an equipped item or
  // its state, the item is compared with itself, so the bars are all white and the rating
  // difference is 0.
  const auto otherState = inUse_ ? Gear::StateFor(*profile, *inUse_) : nullptr;
  const Item& other = otherState ? *inUse_ : *shown_;
  const State& stateOfOther = otherState ? *otherState : state;
  const auto values = Gear::Values(*shown_, state), inUse = Gear::Values(other, stateOfOther);
  // There may be fewer bars than values, as for melee weapons, but not more, or this would read
  // past the end.
  for (std::size_t i = 0; i < parameters.size(); ++i) parameters[i]->UpdateView(values[i], inUse[i]);
  const int rating = Gear::Rating(*shown_, state);
  ratioView->UpdateView(rating, rating - Gear::Rating(other, stateOfOther), locked_);
}

template <class Gear>
void ItemInfoPanel<Gear>::UpdateGeneralInfo(const State& state) {
  // Exactly one of four parts is shown: the lock first, then the tournament hint, then upgrades if
  // the item is built, otherwise blueprints. Items that need no blueprints count as built.
  const bool isTournament = IsTournament(), isBuilt = state.Assembled || shown_->BlueprintsNeeded == 0;
  infoLocked->Owner().SetActive(locked_);
  infoBlueprints->Owner().SetActive(!locked_ && !isTournament && !isBuilt);
  // readyState is among the page's buttons, so it has to be hidden separately.
  if (isBuilt || locked_ || isTournament) infoBlueprints->readyState->SetActive(false);
  infoUpgrade->Owner().SetActive(!locked_ && !isTournament && isBuilt);
  tournamentHint->SetActive(!locked_ && isTournament);
  UpdateDeeds(state);
  if (locked_) {
    const auto profile = Own::Profile();
    infoLocked->UpdateView(profile->Progress.CurrentLevel, shown_->LevelToUnlock, shown_->InPack,
                           shown_->TournamentOnly);
  } else if (!isTournament) {
    isBuilt ? infoUpgrade->UpdateView(*this) : infoBlueprints->UpdateView(*this);
  }
}

template <class Gear>
void ItemInfoPanel<Gear>::UpdateStates(const State& state) {
  // Both are false for locked items and in tournaments, because UpdateGeneralInfo has hidden both
  // sub-panels.
  const bool isOnTrial = state.TrialTimestamp > 0, isUnbuilt = infoBlueprints->Owner().ActiveSelf();
  const bool isBuilt = infoUpgrade->Owner().ActiveSelf();
  states->SetActive(!shown_->Upgrade.empty() && (locked_ || !IsTournament()));
  // The first match wins, so a running upgrade hides a trial, and a trial hides a possible
  // upgrade. The upgrade panel is only asked while active, since it isn't updated for the item
  // otherwise.
  const Ref<SceneObject>& now = locked_ || (isUnbuilt && !isOnTrial)   ? lockedState
                                : isBuilt && infoUpgrade->InProgress() ? inProgressState
                                : isOnTrial                            ? trialState
                                : isBuilt && infoUpgrade->CanUpgrade() ? readyState
                                                                       : defaultState;
  for (const auto* one : {&defaultState, &trialState, &readyState, &inProgressState, &lockedState})
    (*one)->SetActive(*one == now);
}

template <class Gear>
void ItemInfoPanel<Gear>::UpdateSkins() {
  if (!skinsController) return;
  skinsAvailableState->SetActive(!shown_->Skins.empty());
  skinsController->UpdateView(Gear::Id(*shown_), shown_->Skins, preview.Get());
  // Asked after the controller has received this item's skins, or the mark would belong to the
  // previous item.
  skinsBadgeNew->SetActive(skinsController->HasNewSkins());
}

// The member functions are defined in this source file, so other files can link only to the
// versions created here.
template class ItemInfoPanel<WeaponGear>;
template class ItemInfoPanel<ArmorGear>;

void CurrentWeaponInfoPanel::UpdateDeeds(const WeaponState& state) {
  deeds->SetActive(!IsTournament());
  // 100.0 avoids integer division: 7 hits in 9 shots give 77.8, shown as 78 %. The clamp below
  // keeps inconsistent counts, such as 12 hits in 10 shots, at 100 %.
  const double share = state.ShotsNumber > 0 ? 100.0 * state.GoodShotsNumber / state.ShotsNumber : 0;
  killsNumberText->text = ToText(state.KillsNumber);
  shotsNumberText->text = ToText(state.ShotsNumber);
  accuracyValueText->text = ToText(std::clamp(RoundToInt(share), 0, 100)) + " %";
}
