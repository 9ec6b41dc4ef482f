// The buttons for recording or broadcasting the screen.
#include "engine/ui/button.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/hud/settings_screen.h"
#include "game/widgets/replay_kit.h"

namespace {

// Long enough for the recorder to report a start or stop before the next press.
constexpr float kBlockedSeconds = 2;  // disables a button after each press

using Pair = std::array<Ref<ReplayKitInfo>, 2>;

// Exactly one of each button's two icons is active afterwards.
void ShowState(const Pair& buttons, bool on) {
  for (const auto& button : buttons) {
    button->IconON()->SetActive(on);
    button->IconOFF()->SetActive(!on);
  }
}

// Sets up a pair from its current state. Enabling the buttons also lifts a block that blockBtn may
// have left in place.
void Offer(const Pair& buttons, bool offered, bool on) {
  for (const auto& button : buttons) {
    button->Get<Button>()->SetEnabled(true);
    button->Owner().SetActive(offered);
  }
  ShowState(buttons, on);
}

}

// The first element belongs to the pause page, the second to the settings page. Callers treat both
// alike, so that the two pages agree.
PauseController::Pair PauseController::RecordButtons() const {
  return {View().BtnReplayKitRecord, View().SettingsController->View().btnRecord};
}
PauseController::Pair PauseController::BroadcastButtons() const {
  return {View().BtnReplayKitBroadcast, View().SettingsController->View().btnBroadcast};
}

void PauseController::FollowRecorder() {
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  recorder.OnStartRecordingEvent.Hear(this, &PauseController::OnStartRecording);
  recorder.OnStopRecordingEvent.Hear(this, &PauseController::OnStopRecording);
  recorder.OnStartBroadcastingEvent.Hear(this, &PauseController::OnStartBroadcasting);
  recorder.OnStopBroadcastingEvent.Hear(this, &PauseController::OnStopBroadcasting);
  // The events only tell of changes from now on, so the current state has to be read once as well.
  UpdateBtnRecord();
}

// At most one pair is visible. With broadcasting chosen, the record pair is hidden and the
// broadcast pair offered. If recording is unavailable, turned off or automatic, both are hidden.
void PauseController::UpdateBtnRecord() {
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  const auto& chosen = recorder.Settings();
  const bool isOffered = recorder.APIAvailable() && !chosen.IsTurnOffRecord() && !chosen.IsAutoRecord();
  Offer(RecordButtons(), isOffered && !chosen.IsBroadcast(), recorder.IsRecording());
  Offer(BroadcastButtons(), isOffered && chosen.IsBroadcast(), recorder.IsBroadcasting());
}

// Serves the buttons of both pages. It doesn't touch the icons: they follow the recorder's events.
void PauseController::OnBtnRecord() {
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  const bool isBroadcast = recorder.Settings().IsBroadcast();
  // Both buttons of the pair are blocked, so changing the page doesn't allow a second press. If
  // the pause page's object is inactive, the press still counts but blocks nothing.
  if (View().Owner().Active()) {
    for (const auto& widget : isBroadcast ? BroadcastButtons() : RecordButtons())
      StartRoutine(blockBtn(widget->Get<Button>(), kBlockedSeconds));
  }
  if (isBroadcast) {
    recorder.IsBroadcasting() ? recorder.StopBroadcasting() : recorder.StartBroadcasting();
  } else if (recorder.IsRecording()) {
    // Only a recording has a preview; stopping a broadcast ends there.
    recorder.StopRecording();
    recorder.Preview();
  } else {
    recorder.StartRecording();
  }
}

Routine PauseController::blockBtn(Ref<Button> button, float seconds) {
  button->SetEnabled(false);
  co_await Seconds(seconds);
  button->SetEnabled(true);
}

void PauseController::OnStartRecording() {
  ShowState(RecordButtons(), true);
}
void PauseController::OnStopRecording() {
  ShowState(RecordButtons(), false);
}
void PauseController::OnStartBroadcasting() {
  ShowState(BroadcastButtons(), true);
}
void PauseController::OnStopBroadcasting() {
  ShowState(BroadcastButtons(), false);
}
