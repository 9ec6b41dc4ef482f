#include "game/match/hud/hud.h"
#include "game/match/hud/slot_view.h"
#include "game/widgets/gameplay_timer.h"

void MedKitButtonController::WhenEnabled() {
  activeStateTimer->OnTimerTimeout.Hear(this, &MedKitButtonController::OnTimerTimeout);
  // Reset the state of a medikit used before a death. If one is still healing, the next frame sets it again.
  if (!activeStateTimer->Activated()) return;
  activeStateTimer->Stop(true);
  OnTimerTimeout();
}

void MedKitButtonController::SwitchState(MedKitButtonState state, float regeneration) {
  if (disableState->ActiveSelf() || state == currentState || activeStateTimer->Activated()) return;
  lastValue = Counter().CurrentValue();
  currentState = state;
  defaultState->SetActive(state == MedKitButtonState::Default);
  needtouseState->SetActive(state == MedKitButtonState::NeedTouse);
  activeState->SetActive(state == MedKitButtonState::Active);
  Counter().OnUpdateSlot("MedKit", lastValue);
  if (regeneration > 0) activeStateTimer->Init(regeneration, defaultState.Get(), 0);
}

void MedKitButtonController::OnTimerTimeout() {
  // The counter of the healing state includes medikits picked up in the meantime.
  lastValue = Counter().CurrentValue();
  currentState = MedKitButtonState::Default;
  Counter().OnUpdateSlot("MedKit", lastValue);
}

SlotView& MedKitButtonController::Counter() const {
  const auto& look = currentState == MedKitButtonState::Default     ? defaultState
                     : currentState == MedKitButtonState::NeedTouse ? needtouseState
                                                                    : activeState;
  return *look->GetBelow<SlotView>(true);
}
