/*
 * Keeps the texts of the two countdown buttons and switches between the three bottom buttons. Each
 * setter stores its text before it passes it to the label, so the getters return the latest text
 * even on a page that lacks that label.
 */
#include "game/match_ui/pause_screen.h"

#include "game/framework/services/localization_text.h"

void PauseView::SetDeployCountdown(const std::string& text) {
  deployCountdown = text;
  if (_deployCountdownText) _deployCountdownText->SetParameters(text);
}
void PauseView::SetRespawnInCountdown(const std::string& text) {
  respawnInCountdown = text;
  if (_respawnInCountdownText) _respawnInCountdownText->SetParameters(text);
}
void PauseView::ToggleResumeButton(BottomButton button) {
  const auto show = [&](const Ref<SceneObject>& object, BottomButton one) {
    // All three are set in each call, so nobody has to remember which button was shown before.
    if (object) object->SetActive(button == one);
  };
  show(deployButton, BottomButton::Deploy);
  show(resumeButton, BottomButton::Resume);
  show(respawnInButton, BottomButton::Respawn);
}
void PauseView::UpdateTournamentInfo() {}
void PauseView::SetTournamentLeaderboardRank(int, int, int) {}
void PauseView::EachFrame() {}

void PauseController::ShowPopupConfirm() {}
void PauseController::OnBtnSettingsClick() {}
void PauseController::OnBtnRecord() {}
void PauseController::OnStart() {}
void PauseController::_OnEnable() {}
void PauseController::_OnDisable() {}
