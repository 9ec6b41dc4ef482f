/*
 * Connects the HUD to events raised elsewhere. While a match is shown, the recorder's events
 * switch an indicator, the back key is passed on through OnBackKeyEvent, and the round's time is
 * copied into a text. The listeners are registered when a component is enabled, not when it is
 * created.
 */
#include "game/match/hud/hud.h"

#include "engine/ui/text.h"
#include "game/framework/core/back_key.h"
#include "game/match/event_handler.h"
#include "game/widgets/gameplay_timer.h"
#include "game/widgets/replay_kit.h"

void GamePlayHUDController::_OnEnable() {
  BackKey::Take(this, &GamePlayHUDController::OnBackKey);
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  // A recording may already be running when the HUD appears. The events below report only later
  // changes, so the current state is read first.
  View().ReplayKitIndicator->SetActive(recorder.IsRecording() || recorder.IsBroadcasting());
  for (auto* started : {&recorder.OnStartBroadcastingEvent, &recorder.OnStartRecordingEvent})
    started->Hear(this, &GamePlayHUDController::OnStartRecording);
  for (auto* stopped : {&recorder.OnStopBroadcastingEvent, &recorder.OnStopRecordingEvent})
    stopped->Hear(this, &GamePlayHUDController::OnStopRecording);
}

void GamePlayHUDController::_OnDisable() {
  // Either timer may be null.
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

void CountdownUpdater::WhenCreated() {
  countdownText = Get<Text>();
}
void CountdownUpdater::WhenEnabled() {
  kv_EventHandler::OnRoundTime.Hear(this, &CountdownUpdater::OnRoundTime);
}

void CountdownUpdater::OnRoundTime(const std::string& time) {
  if (countdownText) countdownText->text = time;
}
