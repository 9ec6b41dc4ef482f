// Recording and broadcasting the screen. None of the supported devices can do this, so nothing is ever
// recorded, and the button that leads to these settings is hidden.
#pragma once

#include "engine/base/event.h"
#include "engine/time/routine.h"
#include "game/framework/core/singletons.h"
#include "game/widgets/options_page.h"

// A button that starts or stops the recording.
class ReplayKitInfo : public Component {
 public:
  Ref<SceneObject> iconON, iconOFF;
  SceneObject* IconON() const { return iconON.Get(); }
  SceneObject* IconOFF() const { return iconOFF.Get(); }
};

class ReplayKitManager : public DontDestroyMonoSingleton<ReplayKitManager> {
 public:
  // Exactly one of the first four is chosen. The microphone is a separate setting.
  class ReplayKitSettings {
   public:
    bool IsManualRecord() const { return isManualRecord; }
    bool IsBroadcast() const { return isBroadcast; }
    bool IsAutoRecord() const { return isAutoRecord; }
    bool IsTurnOffRecord() const { return isTurnOffRecord; }
    bool IsRecordMicrophone() const { return isRecordMicrophone; }
    void SetManualRecord(bool on) { Choose(isManualRecord, on); }
    void SetBroadcast(bool on) { Choose(isBroadcast, on); }
    void SetAutoRecord(bool on) { Choose(isAutoRecord, on); }
    void SetTurnOffRecord(bool on) { Choose(isTurnOffRecord, on); }
    void SetRecordMicrophone(bool on) { isRecordMicrophone = on; }

   private:
    void Choose(bool& way, bool on) {
      if (on) isManualRecord = isBroadcast = isAutoRecord = isTurnOffRecord = false;
      way = on;
    }
    bool isManualRecord = true, isBroadcast = false, isAutoRecord = false, isTurnOffRecord = false;
    bool isRecordMicrophone = true;
  };
  Event<> OnStartRecordingEvent, OnStopRecordingEvent, OnStartBroadcastingEvent, OnStopBroadcastingEvent;

  ReplayKitSettings& Settings() { return settings; }
  void SaveReplayKitSettings() const;

  bool APIAvailable() const { return false; }
  bool BroadcastingAPIAvailable() const { return false; }
  bool IsRecording() const { return false; }
  bool IsBroadcasting() const { return false; }
  bool IsStartsRecording() const { return false; }  // requested, but not started yet
  void StartRecording() {}
  void StopRecording() {}
  void StartBroadcasting() {}
  void StopBroadcasting() {}
  void Stop() {}
  void Preview() {}

 protected:
  void OnCreate() override { settings = LoadReplayKitSettings(); }

 private:
  static ReplayKitSettings LoadReplayKitSettings();

  ReplayKitSettings settings;
};

// The settings page.
class ReplayKitView : public OptionsPageView {
 public:
  Ref<SceneObject> btnBroadcast;
  // These show which settings are on. recordActiveFX means that recording is turned off.
  Ref<SceneObject> manualRecordActiveFX, broadcastActiveFX, autoRecordActiveFX, recordActiveFX,
      recordMicrophoneActiveFX;

  Event<> OnToggleManualRecordClickEvent, OnToggleBroadcastClickEvent, OnToggleAutoRecordClickEvent,
      OnToggleTurnOffRecordClickEvent, OnToggleRecordMicrophoneClickEvent;

  void OnToggleManualRecordClick() { OnToggleManualRecordClickEvent.Raise(); }
  void OnToggleBroadcastClick() { OnToggleBroadcastClickEvent.Raise(); }
  void OnToggleAutoRecordClick() { OnToggleAutoRecordClickEvent.Raise(); }
  void OnToggleTurnOffRecordClick() { OnToggleTurnOffRecordClickEvent.Raise(); }
  void OnToggleRecordMicrophoneClick() { OnToggleRecordMicrophoneClickEvent.Raise(); }
};

class ReplayKitController : public OptionsPageController<ReplayKitView> {
 protected:
  void _OnEnable() override;

 private:
  using Chosen = ReplayKitManager::ReplayKitSettings;
  void Choose(void (Chosen::*way)(bool));
  void OnToggleManualRecord() { Choose(&Chosen::SetManualRecord); }
  void OnToggleBroadcast() { Choose(&Chosen::SetBroadcast); }
  void OnToggleAutoRecord() { Choose(&Chosen::SetAutoRecord); }
  void OnToggleTurnOffRecord() { Choose(&Chosen::SetTurnOffRecord); }
  void OnToggleRecordMicrophone();
  void OnUpdateView();
  // Only this saves the settings.
  void OnBtnBack() { ReplayKitManager::Instance()->SaveReplayKitSettings(); }
};
