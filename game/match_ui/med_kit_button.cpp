#include "game/match_ui/gameplay_timer.h"
#include "game/match_ui/hud.h"
#include "game/match_ui/slot_view.h"

void MedKitButtonController::WhenEnabled() {
  activeStateTimer->OnTimerTimeout.Hear(this, &MedKitButtonController::OnTimerTimeout);
  // A kit from before a death heals no more; one that still does is told of in the next frame.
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
  lastValue = Counter().CurrentValue();  // the healing look has heard of kits picked up meanwhile
  currentState = MedKitButtonState::Default;
  Counter().OnUpdateSlot("MedKit", lastValue);
}

SlotView& MedKitButtonController::Counter() const {
  const auto& look = currentState == MedKitButtonState::Default     ? defaultState
                     : currentState == MedKitButtonState::NeedTouse ? needtouseState
                                                                    : activeState;
  return *look->GetBelow<SlotView>(true);
}
