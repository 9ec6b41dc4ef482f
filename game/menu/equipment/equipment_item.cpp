/*
 * Implements the rows of the equipment lists, with GearItem as the version for weapons and armour.
 * A row has two independent indicators: a sign that tells whether the item can be used or is in
 * use, and a mark for its progress. UpdateStates sets both when the list changes, while EachFrame
 * only moves the countdowns and reports those that have run out.
 */
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

// At most one sign is left on. Null matches none of them and so turns them all off.
void EquipmentItem::ShowSign(const Ref<SceneObject>& sign) {
  for (const auto* one : {&readyTick, &blueprintsTick, &lockedTick}) (*one)->SetActive(*one == sign);
}

void EquipmentItem::ShowMark(const Ref<SceneObject>& mark) {
  for (const auto* one : {&uplockedState, &readyToCreateState, &trialState, &readyState, &inProcessState})
    (*one)->SetActive(*one == mark);
}

bool EquipmentItem::WithNotification() const {
  // Running upgrades and trials don't count, as they ask nothing of the player. The answer comes
  // from the objects' active state, so it is only current after ShowMark.
  return uplockedState->ActiveSelf() || readyToCreateState->ActiveSelf() || readyState->ActiveSelf();
}

void EquipmentItem::SetSelected(bool isSelected) {
  auto& toggle = *Get<ToggleButton>();
  toggle.initialValue = isSelected;  // in case the row hasn't been enabled yet
  toggle.SetIsOn(isSelected);
}

template <class Gear>
void GearItem<Gear>::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &GearItem::OnToggleButtonClick);
}

template <class Gear>
void GearItem<Gear>::UpdateView(ItemPtr item, const std::string& characterUid) {
  // The parameter is empty after this move and hides the member of the same name, so the lines
  // below must use this->item.
  this->item = std::move(item);
  this->characterUid = characterUid;
  titleText->SetLocalizationKey(Gear::Name(*this->item));
  rarityView->UpdateView(this->item->Rarity);
  icon->UpdateView(this->item->PreviewIcon, std::is_same_v<Gear, WeaponGear>);
}

// Doesn't call ItemProgress::StateOf, because this runs in each frame, and creating an ItemProgress::Id
// copies the piece's id.
template <class Gear>
std::shared_ptr<typename Gear::State> GearItem<Gear>::State() const {
  const auto profile = Own::Profile();
  if (!profile) return nullptr;
  if constexpr (std::is_same_v<Gear, WeaponGear>) return profile->WeaponOf(item->GunID);
  if constexpr (std::is_same_v<Gear, ArmorGear>) return profile->Items.Get(item->Uid);
}

template <class Gear>
void GearItem<Gear>::UpdateStates(bool isInUse, bool isSelected) {
  SetSelected(isSelected);
  ShowSign(SignFor(isInUse));
  const auto state = State();
  // Tournaments show no progress, so the row keeps only its sign.
  const bool hasMark = state && !ItemInfoPanel<Gear>::IsTournament();
  ShowMark(hasMark ? MarkFor(*state, isSelected) : nullptr);
}

template <class Gear>
Ref<SceneObject> GearItem<Gear>::SignFor(bool isInUse) const {
  if (ItemInfoPanel<Gear>::IsLocked(*item)) return lockedTick;
  const auto state = State();
  // An item that needs 10 blueprints can be used once it is assembled, during a trial or in a
  // tournament. One that needs 0 can be used straight away.
  const bool canBeUsed = item->BlueprintsNeeded == 0 || ItemInfoPanel<Gear>::IsTournament() ||
                         (state && (state->Assembled || state->TrialTimestamp > 0));
  if (!canBeUsed) return blueprintsTick;
  return isInUse ? readyTick : nullptr;
}

// The selected row doesn't show a running upgrade or trial, since the panel beside the list does.
template <class Gear>
Ref<SceneObject> GearItem<Gear>::MarkFor(const typename Gear::State& state, bool isSelected) const {
  // An upgrade goes before a trial, as in EachFrame, and readiness is only looked at when neither
  // is running.
  if (state.Timestamp > 0) return isSelected ? nullptr : inProcessState;
  if (state.TrialTimestamp > 0) return isSelected ? nullptr : trialState;
  switch (ItemProgress::ReadyFor(*item, state, ItemInfoPanel<Gear>::IsLocked(*item))) {
    case ItemProgress::Ready::ToBeSeen:
      return uplockedState;
    case ItemProgress::Ready::ToBeBuilt:
      return readyToCreateState;
    case ItemProgress::Ready::ToBeRaised:
      return readyState;
    case ItemProgress::Ready::ForNothing:
      return nullptr;
  }
  return nullptr;
}

template <class Gear>
void GearItem<Gear>::EachFrame() {
  const auto state = State();
  // Most rows have nothing to count down and stop here.
  if (!state || (state->Timestamp <= 0 && state->TrialTimestamp <= 0)) return;
  if (ItemInfoPanel<Gear>::IsTournament()) return;
  if (state->Timestamp > 0) {
    countDownText->text = ItemProgress::TimeLeft(state->Timestamp);
    if (ItemProgress::IsOver(state->Timestamp)) ItemProgress::EndWhatIsOver();
    return;
  }
  trialCountDownText->text = ItemProgress::TimeLeft(state->TrialTimestamp);
  if (ItemProgress::IsOver(state->TrialTimestamp)) ItemProgress::EndWhatIsOver();
}

// The bodies of the templates are in this file, so other files can only link to the kinds
// instantiated here. A new kind needs a line here and its own branch in State.
template class GearItem<WeaponGear>;
template class GearItem<ArmorGear>;
