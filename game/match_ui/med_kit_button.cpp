#include "game/match_ui/gameplay_timer.h"
#include "game/match_ui/hud.h"
#include "game/match_ui/slot_view.h"

void MedKitButtonController::WhenEnabled() {
  activeStateTimer->OnTimerTimeout.Add(this, &MedKitButtonController::OnTimerTimeout);
}
void MedKitButtonController::WhenDisabled() {
  activeStateTimer->OnTimerTimeout.Remove(this, &MedKitButtonController::OnTimerTimeout);
}

void MedKitButtonController::SwitchState(MedKitButtonState state, float regeneration) {
  if (disableState->ActiveSelf() || state == currentState || activeStateTimer->Activated()) return;
  const auto* counter = Owner().GetBelow<SlotView>();
  lastValue = counter ? counter->CurrentValue() : 0;
  currentState = state;
  defaultState->SetActive(state == MedKitButtonState::Default);
  needtouseState->SetActive(state == MedKitButtonState::NeedTouse);
  activeState->SetActive(state == MedKitButtonState::Active);
  RefreshCounter();
  if (regeneration > 0) activeStateTimer->Init(regeneration, defaultState.Get(), 0);
}

void MedKitButtonController::OnTimerTimeout() {
  currentState = MedKitButtonState::Default;
  // The healing look, hidden by now, has heard of kits picked up meanwhile.
  if (const auto* counter = activeState->GetBelow<SlotView>(true)) lastValue = counter->CurrentValue();
  RefreshCounter();
}

void MedKitButtonController::RefreshCounter() {
  if (auto* counter = Owner().GetBelow<SlotView>()) counter->OnUpdateSlot("MedKit", lastValue);
}
