// The heads-up display of a match: its timers, the medikit button and the round's clock.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class CombosController;
class GameplayTimer;
class KillFeedController;
class SlotView;
class Text;
class TouchButton;

class GamePlayHUDView : public UIView {
 public:
  Ref<::KillFeedController> KillFeedController;
  Ref<::CombosController> CombosController;
  Ref<SceneObject> ReplayKitIndicator;  // shown while the screen is recorded
  Ref<TouchButton> PauseButton;         // only exists on touch screens
};

// kv_RoomMenu hides it during a pause.
class GamePlayHUDController : public UIController<GamePlayHUDView> {
 public:
  Ref<GameplayTimer> GrenadeTimer;         // counts down until a prepared grenade is thrown automatically
  Ref<GameplayTimer> EnergyTimer;          // the energy left for sprinting
  Ref<GameplayTimer> EnergyCooldownTimer;  // the time until the energy is restored
  Event<> OnBackKeyEvent;

  void OnStartRecording();
  void OnStopRecording();

 protected:
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnBackKey() { OnBackKeyEvent.Raise(); }
};

// The medikit button. It looks different when there are no medikits, normally, when the player should use
// one, and while one heals.
class MedKitButtonController : public Component {
 public:
  enum class MedKitButtonState { Default, NeedTouse, Active };

  Ref<SceneObject> disableState, defaultState, needtouseState, activeState;
  Ref<GameplayTimer> activeStateTimer;

  // Does nothing if there are no medikits, or while one heals. `regeneration`: how long it heals, in seconds.
  void SwitchState(MedKitButtonState state, float regeneration);
  void OnTimerTimeout();

 protected:
  void WhenEnabled() override;

 private:
  SlotView& Counter() const;  // the counter of the current state, even if it's hidden

  MedKitButtonState currentState = MedKitButtonState::Default;
  int lastValue = 0;  // number of medikits at the last change of state
};

// Displays the round's clock in a Text on the same object.
class CountdownUpdater : public Component {
 public:
  void OnRoundTime(const std::string& time);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;

 private:
  Ref<Text> countdownText;
};
