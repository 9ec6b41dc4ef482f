#include "game/menu/shell/shell_popups.h"

#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/match/main_scene_connection.h"

void PopupNewUpdateView::OnUpdateClick() {
  PlatformUtil::OpenAppStore();
}

void PopupLostConnectionController::_OnEnable() {
  View().OnBtnReconnectClickEvent.Hear(this, &PopupLostConnectionController::OnBtnReconnectClick);
  View().Title->text = Format("ERROR {0} .", MainSceneConnection::LastDisconnectCause);
}

void PopupLostConnectionController::OnBtnReconnectClick() {
  mainSceneConnection->Reconnection(0);
  View().Close();
}

void PopupQuitLobbyView::Show(std::function<void()> quit) {
  OnQuitFunc = std::move(quit);
  Owner().SetActive(true);
}

// The popup is still shown meanwhile: by that the others know that he has agreed.
void PopupQuitLobbyView::OnQuitButtonClick() {
  if (OnQuitFunc) OnQuitFunc();
  Close();
}

void PopupTrainingCompletedView::WhenEnabled() {
  PopupView::WhenEnabled();
  winState->SetActive(HasWon());
  loseState->SetActive(!HasWon());
}

void PopupTrainingCompletedView::Close() {
  if (HasWon()) EndTraining();
  GoOn();
}

void PopupTrainingCompletedView::OnContinueButtonClick() {
  GoOn();
}

void PopupTrainingCompletedView::OnSkipButtonClick() {
  EndTraining();
  GoOn();
}

bool PopupTrainingCompletedView::HasWon() {
  return PlayFabManager::Instance()->GetStatistics("NumOfWins") > 0;
}

void PopupTrainingCompletedView::EndTraining() {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!Owner().Active() || !profile || profile->Progress.TrainingCompleted) return;
  profile->Progress.TrainingCompleted = true;
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(profile->Progress), true);
}

void PopupTrainingCompletedView::GoOn() {
  if (!Owner().Active()) return;
  Owner().SetActive(false);
  if (OnCheckPopups) OnCheckPopups();
}

void PopupWhatIsNew::Show(std::function<void()> OnClose) {
  Owner().SetActive(true);
  OnCheckPopups = std::move(OnClose);
}

void PopupNotificationView::Show(const std::optional<PlayFabLogin::FriendList>&,
                                 const PlayFabLogin::MaybeInvitation&, MatchLobbyController*) {}

void PopupsRegistrator::WhenCreated() {
  for (PopupView* popup : Owner().GetAllBelow<PopupView>(true)) {
    if (!popup->Owner().ActiveSelf()) PopupManager::Instance()->RegisterPopup(popup);
  }
}
