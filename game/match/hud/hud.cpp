#include "game/match/hud/hud.h"

#include "engine/ui/text.h"
#include "game/framework/core/back_key.h"
#include "game/framework/core/touch_controls.h"
#include "game/match/event_handler.h"
#include "game/match/game_manager.h"
#include "game/match/hud/settings_screen.h"
#include "game/match/room_menu.h"
#include "game/match/utility_helper.h"
#include "game/widgets/gameplay_timer.h"
#include "game/widgets/replay_kit.h"

void GamePlayHUDController::OnStart() {
  if (const auto* manager = kv_UtilityHelper::GetGameManager()) m_roomMenu = manager->Get<kv_RoomMenu>();
  // The tutorial has no pause screen, only the settings.
  if (View().PauseButton && m_roomMenu && m_roomMenu->IsTutor()) View().PauseButton->Name = "Settings";
}

void GamePlayHUDController::OnBackKey() {
  if (m_roomMenu) m_roomMenu->ShowPause();
}

void GamePlayHUDController::_OnEnable() {
  BackKey::Take(this, &GamePlayHUDController::OnBackKey);
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  View().ReplayKitIndicator->SetActive(recorder.IsRecording() || recorder.IsBroadcasting());
  for (auto* started : {&recorder.OnStartBroadcastingEvent, &recorder.OnStartRecordingEvent})
    started->Hear(this, &GamePlayHUDController::OnStartRecording);
  for (auto* stopped : {&recorder.OnStopBroadcastingEvent, &recorder.OnStopRecordingEvent})
    stopped->Hear(this, &GamePlayHUDController::OnStopRecording);
}

void GamePlayHUDController::_OnDisable() {
  for (const auto& timer : {EnergyTimer, EnergyCooldownTimer}) {
    if (timer) timer->Stop(true);
  }
}

void GamePlayHUDController::OnStartRecording() {
  View().ReplayKitIndicator->SetActive(true);
}
void GamePlayHUDController::OnStopRecording() {
  View().ReplayKitIndicator->SetActive(false);
}

void LocalPlayerUISwitcher::WhenEnabled() {
  kv_EventHandler::OnLocalPlayerSpawn.Hear(this, &LocalPlayerUISwitcher::OnLocalPlayerSpawn);
  kv_EventHandler::OnLocalPlayerDeath.Hear(this, &LocalPlayerUISwitcher::OnLocalPlayerDeath);
  ToggleObjects(kv_GameManager::isAlive);  // the player may have died while the pause had hidden this object
}

void LocalPlayerUISwitcher::OnLocalPlayerSpawn(const std::string&) {
  ToggleObjects(true);
}
void LocalPlayerUISwitcher::OnLocalPlayerDeath() {
  ToggleObjects(false);
}

void LocalPlayerUISwitcher::ToggleObjects(bool value) {
  if (!Enabled()) return Log::Error("Please enable switcher before toggling.");
  for (const auto& control : controllers) {
    if (control) control->SetEnabled(value);
  }
  for (const auto& object : gameObjects) {
    if (object) object->SetActive(value);
  }
  for (const auto& object : disabledObjects) {
    if (object) object->SetActive(false);
  }
}

void CountdownUpdater::WhenCreated() {
  countdownText = Get<Text>();
}
void CountdownUpdater::WhenEnabled() {
  kv_EventHandler::OnRoundTime.Hear(this, &CountdownUpdater::OnRoundTime);
}

void CountdownUpdater::OnRoundTime(const std::string& time) {
  if (countdownText) countdownText->text = time;
}
