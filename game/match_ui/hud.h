// The heads-up display of a match: its timers, the medikit button, and what shows only while one lives.
#pragma once

#include "game/framework/core/ui_controller.h"

class CombosController;
class GameplayTimer;
class KillFeedController;
class SlotView;
class Text;
class TouchButton;
class Widget;
class kv_RoomMenu;

class GamePlayHUDView : public UIView {
 public:
  Ref<::KillFeedController> KillFeedController;
  Ref<::CombosController> CombosController;
  Ref<SceneObject> ReplayKitIndicator;  // the screen is being recorded
  Ref<TouchButton> PauseButton;         // on touch screens
};

// The room menu hides it while the pause shows.
class GamePlayHUDController : public UIController<GamePlayHUDView> {
 public:
  Ref<GameplayTimer> GrenadeTimer;         // until a readied grenade flies by itself
  Ref<GameplayTimer> EnergyTimer;          // what is left for sprinting
  Ref<GameplayTimer> EnergyCooldownTimer;  // until all of it is back

  void OnStartRecording();
  void OnStopRecording();

 protected:
  void OnStart() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnBackKey();
  Ref<kv_RoomMenu> m_roomMenu;  // none outside a match
};

// Its looks: none left, ordinary, "use me now", healing.
class MedKitButtonController : public Component {
 public:
  enum class MedKitButtonState { Default, NeedTouse, Active };

  Ref<SceneObject> disableState, defaultState, needtouseState, activeState;
  Ref<GameplayTimer> activeStateTimer;

  // Does nothing while the disabled look shows or a kit is healing. Regeneration: for how many seconds.
  void SwitchState(MedKitButtonState state, float regeneration);
  void OnTimerTimeout();

 protected:
  void WhenEnabled() override;

 private:
  SlotView& Counter() const;  // of the current look, also while the pause hides it

  MedKitButtonState currentState = MedKitButtonState::Default;
  int lastValue = 0;  // medikits at the last change
};

// Follows the local player's life and death.
class LocalPlayerUISwitcher : public Component {
 public:
  std::vector<Ref<Widget>> controllers;           // touch controls: work only while he lives
  std::vector<Ref<SceneObject>> gameObjects;      // show only while he lives
  std::vector<Ref<SceneObject>> disabledObjects;  // hidden by either event

  void ToggleObjects(bool value);
  void OnLocalPlayerSpawn(const std::string& team);
  void OnLocalPlayerDeath();

 protected:
  void WhenEnabled() override;
};

// The text of the round clock, on the same object.
class CountdownUpdater : public Component {
 public:
  void OnRoundTime(const std::string& time);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;

 private:
  Ref<Text> countdownText;
};
