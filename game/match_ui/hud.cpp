/*
 * The HUD's handlers for recording, the medikit button, the local player's spawn and death and the
 * round clock are empty here. Calling them changes no state, and enabling or disabling one of
 * these components neither adds nor removes a listener.
 */
#include "game/match_ui/hud.h"

void GamePlayHUDController::OnStartRecording() {}
void GamePlayHUDController::OnStopRecording() {}
void GamePlayHUDController::OnStart() {}
void GamePlayHUDController::_OnEnable() {}
void GamePlayHUDController::_OnDisable() {}
void GamePlayHUDController::AfterFrame() {}

void MedKitButtonController::SwitchState(MedKitButtonState, float) {}
void MedKitButtonController::OnTimerTimeout() {}
void MedKitButtonController::WhenEnabled() {}
void MedKitButtonController::WhenDisabled() {}

void LocalPlayerUISwitcher::ToggleObjects(bool) {}
void LocalPlayerUISwitcher::OnLocalPlayerSpawn(const std::string&) {}
void LocalPlayerUISwitcher::OnLocalPlayerDeath() {}
void LocalPlayerUISwitcher::WhenEnabled() {}
void LocalPlayerUISwitcher::WhenDisabled() {}

void CountdownUpdater::OnRoundTime(const std::string&) {}
void CountdownUpdater::WhenCreated() {}
void CountdownUpdater::WhenEnabled() {}
void CountdownUpdater::WhenDisabled() {}
