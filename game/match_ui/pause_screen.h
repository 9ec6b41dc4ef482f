// The page before the first deployment, after each death and in every pause. The room menu opens it and runs
// its countdowns.
#pragma once

#include "engine/base/event.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/core/ui_controller.h"

class LocalizationTextUI;
class ReplayKitInfo;
class SettingsController;
class Text;

namespace PauseLoadouts {
class EquipmentLoadoutController;
}

class PauseView : public UIView {
 public:
  enum class BottomButton { Deploy, Resume, Respawn };  // before the first life, in play, after a death

  Event<> OnSettingsBtnClickEvent, OnBtnRecordClickEvent;
  Ref<::CanvasGroup> canvasGroup;  // none: the one on the view's own object
  Ref<PauseLoadouts::EquipmentLoadoutController> EquipmentLoadoutController;
  Ref<ReplayKitInfo> BtnReplayKitRecord, BtnReplayKitBroadcast;
  Ref<LocalizationTextUI> _deployCountdownText, _respawnInCountdownText, ModeName;
  Ref<::SettingsController> SettingsController;
  Ref<SceneObject> deployButton, resumeButton, respawnInButton;
  Ref<SceneObject> careerGO, tournamentGO;
  Ref<Text> tournamentPlayerScore;
  Ref<SceneObject> leaderboardRankNone, leaderboardRank1, leaderboardRank2, leaderboardRank3,
      leaderboardRank4_100, leaderboardRankPercent;
  Ref<Text> leaderboardRank1_100Text, leaderboardRankPercentText;

  ::CanvasGroup* CanvasGroup() {
    if (!canvasGroup) canvasGroup = Get<::CanvasGroup>();
    return canvasGroup.Get();
  }

  // The seconds in the two buttons' texts.
  const std::string& DeployCountdown() const { return deployCountdown; }
  void SetDeployCountdown(const std::string& text);
  const std::string& RespawnInCountdown() const { return respawnInCountdown; }
  void SetRespawnInCountdown(const std::string& text);
  void ToggleResumeButton(BottomButton button);  // shows exactly this one

  void UpdateTournamentInfo();
  void SetTournamentLeaderboardRank(int rank, int score, int score100);
  void OnBtnRecordClick() { OnBtnRecordClickEvent.Raise(); }

 protected:
  void EachFrame() override;

 private:
  std::string deployCountdown, respawnInCountdown;
};

class PauseController : public UIController<PauseView> {
 public:
  Ref<SceneObject> pauseBG;  // may be absent

  void ShowPopupConfirm();
  void OnBtnSettingsClick();
  void OnBtnRecord();

 protected:
  void OnStart() override;
  void _OnEnable() override;
  void _OnDisable() override;
};
