/*
 * Stores the recording settings as a JSON object and runs the page that changes them. One table of
 * names, getters and setters serves both loading and saving, so the two can't disagree about a
 * name. A press on the page changes the manager's settings in memory, calls Stop and updates the
 * marks. The settings are stored only when the player goes back.
 */
#include "game/widgets/replay_kit.h"

#include "engine/base/json.h"
#include "engine/storage/settings.h"

namespace {

using Chosen = ReplayKitManager::ReplayKitSettings;

constexpr const char* kKey = "ReplayKitSettings";
// A new setting needs a row here, or it is neither saved nor loaded. After a name is changed,
// values stored under the old one are ignored.
constexpr struct {
  const char* name;
  bool (Chosen::*get)() const;
  void (Chosen::*set)(bool);
} kMembers[]{{"IsManualRecord", &Chosen::IsManualRecord, &Chosen::SetManualRecord},
             {"IsBroadcast", &Chosen::IsBroadcast, &Chosen::SetBroadcast},
             {"IsAutoRecord", &Chosen::IsAutoRecord, &Chosen::SetAutoRecord},
             {"IsTurnOffRecord", &Chosen::IsTurnOffRecord, &Chosen::SetTurnOffRecord},
             {"IsRecordMicrophone", &Chosen::IsRecordMicrophone, &Chosen::SetRecordMicrophone}};

}

// Applies the settings in the order of the stored text. If it contains several ways to record, the last one
// counts.
Chosen ReplayKitManager::LoadReplayKitSettings() {
  Chosen chosen;
  // With false as the last argument, broken text gives a discarded value instead of an exception.
  // That isn't an object, so the defaults remain.
  const Json stored = Json::parse(Settings::GetText(kKey), nullptr, false);
  if (!stored.is_object()) return chosen;
  for (const auto& [name, value] : stored.items()) {
    for (const auto& member : kMembers) {
      // The type is checked first, because get<bool> throws for other types. Setting false clears
      // only that flag, so IsBroadcast true with IsManualRecord false selects broadcasting in
      // either order.
      if (name == member.name && value.is_boolean()) (chosen.*member.set)(value.get<bool>());
    }
  }
  return chosen;
}

void ReplayKitManager::SaveReplayKitSettings() const {
  Json stored;
  for (const auto& member : kMembers) stored[member.name] = (settings.*member.get)();
  Settings::SetText(kKey, stored.dump());
}

// --- the page ---

void ReplayKitController::_OnEnable() {
  ReplayKitView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &ReplayKitController::OnBtnBack);
  OptionsPageController::_OnEnable();
  view.OnToggleManualRecordClickEvent.Hear(this, &ReplayKitController::OnToggleManualRecord);
  view.OnToggleBroadcastClickEvent.Hear(this, &ReplayKitController::OnToggleBroadcast);
  view.OnToggleAutoRecordClickEvent.Hear(this, &ReplayKitController::OnToggleAutoRecord);
  view.OnToggleTurnOffRecordClickEvent.Hear(this, &ReplayKitController::OnToggleTurnOffRecord);
  view.OnToggleRecordMicrophoneClickEvent.Hear(this, &ReplayKitController::OnToggleRecordMicrophone);
  view.btnBroadcast->SetActive(ReplayKitManager::Instance()->BroadcastingAPIAvailable());
  OnUpdateView();
}

void ReplayKitController::OnUpdateView() {
  const ReplayKitView& view = View();
  const Chosen& chosen = ReplayKitManager::Instance()->Settings();
  view.manualRecordActiveFX->SetActive(chosen.IsManualRecord());
  view.broadcastActiveFX->SetActive(chosen.IsBroadcast());
  view.autoRecordActiveFX->SetActive(chosen.IsAutoRecord());
  view.recordActiveFX->SetActive(chosen.IsTurnOffRecord());
  // The microphone's mark goes out while recording is turned off, but the setting itself is kept.
  view.recordMicrophoneActiveFX->SetActive(chosen.IsRecordMicrophone() && !chosen.IsTurnOffRecord());
}

// Passes true in every case, so pressing the chosen way again keeps it. The setter clears the
// other three.
void ReplayKitController::Choose(void (Chosen::*way)(bool)) {
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  (recorder.Settings().*way)(true);
  recorder.Stop();
  OnUpdateView();
}

void ReplayKitController::OnToggleRecordMicrophone() {
  ReplayKitManager& recorder = *ReplayKitManager::Instance();
  recorder.Settings().SetRecordMicrophone(!recorder.Settings().IsRecordMicrophone());
  recorder.Stop();
  OnUpdateView();
}
