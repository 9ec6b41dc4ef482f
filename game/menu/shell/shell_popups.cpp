#include "game/menu/shell/shell_popups.h"

void PopupNewUpdateView::OnUpdateClick() {}

void PopupLostConnectionController::_OnEnable() {}
void PopupLostConnectionController::_OnDisable() {}
void PopupLostConnectionController::OnBtnReconnectClick() {}

void PopupTrainingCompletedView::Close() {}
void PopupTrainingCompletedView::OnContinueButtonClick() {}
void PopupTrainingCompletedView::OnSkipButtonClick() {}
void PopupTrainingCompletedView::WhenEnabled() {
  PopupView::WhenEnabled();
}

void PopupWhatIsNew::Show(std::function<void()> OnClose) {
  Owner().SetActive(true);
  OnCloseEvent = std::move(OnClose);
}

void PopupWhatIsNew::WhenDisabled() {
  PopupView::WhenDisabled();
  if (const auto onClose = std::exchange(OnCloseEvent, {})) onClose();
}

void PopupNotificationView::Show(const std::optional<PlayFabLogin::FriendList>&,
                                 const PlayFabLogin::MaybeInvitation&, MatchLobbyController*) {}

void PopupsRegistrator::WhenCreated() {
  for (PopupView* popup : Owner().GetAllBelow<PopupView>(true)) {
    if (!popup->Owner().ActiveSelf()) PopupManager::Instance()->RegisterPopup(popup);
  }
}
