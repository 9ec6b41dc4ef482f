// Recording and broadcasting the screen. No device that the game runs on has it, so nothing is ever recorded.
#pragma once

#include "engine/base/event.h"
#include "engine/base/json.h"
#include "game/framework/core/singletons.h"

// A button for it.
class ReplayKitInfo : public Component {
 public:
  Ref<SceneObject> iconON, iconOFF;
  SceneObject* IconON() const { return iconON.Get(); }
  SceneObject* IconOFF() const { return iconOFF.Get(); }
};

class ReplayKitManager : public DontDestroyMonoSingleton<ReplayKitManager> {
 public:
  struct ReplayKitSettings {
    bool IsManualRecord = true, IsBroadcast = false, IsAutoRecord = false, IsTurnOffRecord = false;
    bool IsRecordMicrophone = true;
    FIELDS(ReplayKitSettings, IsManualRecord, IsBroadcast, IsAutoRecord, IsTurnOffRecord, IsRecordMicrophone)
  };
  Event<> OnStartRecordingEvent, OnStopRecordingEvent, OnStartBroadcastingEvent, OnStopBroadcastingEvent;

  ReplayKitSettings& Settings() { return settings; }  // as the player stored them
  bool APIAvailable() const { return false; }
  bool IsRecording() const { return false; }
  bool IsBroadcasting() const { return false; }
  bool IsStartsRecording() const { return false; }  // asked for, and not yet begun
  void StartRecording() {}
  void StopRecording() {}
  void StartBroadcasting() {}
  void StopBroadcasting() {}
  void Preview() {}

 protected:
  void OnCreate() override;

 private:
  ReplayKitSettings settings;
};
