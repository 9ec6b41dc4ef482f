// The page that opens before the first life, after each death and in every pause. kv_RoomMenu opens it and
// runs its countdowns.
#pragma once

#include "engine/base/event.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/core/popup_manager.h"

class Button;
class LocalizationTextUI;
class ReplayKitInfo;
class SettingsController;
class TournamentBadge;

// Asks whether the player wants to leave the match.
class PopupConfirmView : public HidingPopupView {};

class PauseView : public UIView {
 public:
  // Shown before the first life, during a life, and after a death.
  enum class BottomButton { Deploy, Resume, Respawn };

  Event<> OnSettingsBtnClickEvent, OnBtnRecordClickEvent;
  Event<> OnDeployEvent;           // raised right before a life begins
  Ref<::CanvasGroup> canvasGroup;  // null: the one on the view's own object
  Ref<SceneObject> loadouts;       // hidden behind the settings; may be null
  Ref<ReplayKitInfo> BtnReplayKitRecord, BtnReplayKitBroadcast;
  Ref<LocalizationTextUI> _deployCountdownText, _respawnInCountdownText;
  Ref<LocalizationTextUI> ModeName;
  Ref<::SettingsController> SettingsController;
  Ref<SceneObject> deployButton, resumeButton, respawnInButton;
  Ref<SceneObject> careerGO, tournamentGO;  // one of them is shown
  Ref<TournamentBadge> tournamentBadge;

  ::CanvasGroup* CanvasGroup() {
    if (!canvasGroup) canvasGroup = Get<::CanvasGroup>();
    return canvasGroup.Get();
  }

  // The seconds in the texts of these two buttons.
  const std::string& DeployCountdown() const { return deployCountdown; }
  void SetDeployCountdown(const std::string& text);
  const std::string& RespawnInCountdown() const { return respawnInCountdown; }
  void SetRespawnInCountdown(const std::string& text);
  void ToggleResumeButton(BottomButton button);  // shows this button and hides the others

  void UpdateTournamentInfo();
  void OnBtnRecordClick() { OnBtnRecordClickEvent.Raise(); }

 protected:
  void EachFrame() override;

 private:
  std::string deployCountdown, respawnInCountdown;
};

class PauseController : public UIController<PauseView> {
 public:
  Ref<SceneObject> pauseBG;  // the background, also used for the settings; may be null

  void ShowPopupConfirm();  // asks whether the player wants to leave the match
  void OnBtnSettingsClick();
  void OnBtnRecord();

 protected:
  void OnStart() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  void OnBackKey();
  void UpdatePreviewMap();

  // Screen recording (pause_recording.cpp). There is a button for recording and one for broadcasting, both
  // here and on the settings page.
  using Pair = std::array<Ref<ReplayKitInfo>, 2>;
  Pair RecordButtons() const;
  Pair BroadcastButtons() const;
  void FollowRecorder();
  void UpdateBtnRecord();
  void OnStartRecording();
  void OnStopRecording();
  void OnStartBroadcasting();
  void OnStopBroadcasting();
  Routine blockBtn(Ref<Button> button, float seconds);
};
