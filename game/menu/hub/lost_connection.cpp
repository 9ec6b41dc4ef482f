#include "game/menu/hub/lost_connection.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/rooms/client.h"

namespace {

constexpr float kReturnSeconds = 0.1f;  // the time to wait after a match before checking the connection

template <class Popup>
bool IsOpen() {
  const auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  return popup && popup->Owner().ActiveSelf();
}

}

// --- the popup ---

void PopupLostConnectionController::_OnEnable() {
  View().OnBtnReconnectClickEvent.Hear(this, &PopupLostConnectionController::OnBtnReconnectClick);
  View().Title->text = Format("ERROR {0} .", MainSceneConnection::LastDisconnectCause);
}

void PopupLostConnectionController::OnBtnReconnectClick() {
  mainSceneConnection->Reconnection(0);
  View().Owner().SetActive(false);
}

// --- losing and restoring the connection ---

void MainSceneConnection::OnBackendFailed() {
  LastDisconnectCause = 0;
  ShowPopupLostConnection();
}

// An error only matters here if the profile hasn't loaded, because the menu can't open without it.
void MainSceneConnection::OnStoreFailed() {
  if (!Own::Profile()) OnBackendFailed();
}

void MainSceneConnection::OnConnectionLost(int cause) {
  LastDisconnectCause = cause;
  RoomIsCheking = wantsOwnRoom = false;
  // The service closes idle connections when it runs out of them. That needs no popup.
  if (cause == static_cast<int>(Cause::Crowded)) return Reconnection(kReturnSeconds);
  ShowPopupLostConnection();
  CheckMatchLobbyRoom();
}

void MainSceneConnection::ShowPopupLostConnection() {
  // Loading screens and the pending popup would cover the new popup and take its clicks.
  HideLoaders();
  isAccepting = false;
  ShowPending(false);
  // Not needed if another popup already says that the account is in use elsewhere.
  if (!IsOpen<PopupAlreadyLoggedInView>()) ShowPopup<PopupLostConnectionView>();
}

// Minimised games continue, so they stay in their squad, or enter the squad or match that the player has
// asked for.
void MainSceneConnection::WhenPaused(bool paused) {
  if (paused) {
    if (Rooms::InLobby() && IsIdle() && !IsNextMatchDue() && !OpenMatchLobby()) Rooms::Disconnect();
  } else if (HasNickname() && !Rooms::IsConnected()) {
    // If that popup is open, the player reconnects from there.
    if (!IsOpen<PopupLostConnectionView>()) CheckConnection(false);
    CheckMatchLobbyRoom();
  }
}

// A client that is connected but in no room returns to the lobby by itself.
bool MainSceneConnection::CheckConnection(bool roomIsCheking) {
  if (roomIsCheking || Rooms::InRoom() || Rooms::InLobby()) return true;
  if (Rooms::IsConnected()) {
    ShowLoading(0);
  } else {
    ConnectPhoton();
  }
  return false;
}

Routine MainSceneConnection::CheckConnectionSoon() {
  co_await Seconds(kReturnSeconds);
  if (!RenewSession() && CheckConnection(RoomIsCheking)) RepeatRequest();
}

// If the backend has ended the session, signs in again, because the last match or other changes haven't been
// stored yet. An account can only be in the rooms once, so while this game is connected to them, the player
// isn't playing on another device. Without that connection, they are asked first.
bool MainSceneConnection::RenewSession() {
  if (!Rooms::IsConnected() || PlayFabManager::Instance()->IsClientAuthenticated()) return false;
  Rooms::Disconnect();  // the next match is requested once the game is back in the lobby
  Reconnection(0);
  return true;
}

// Called every few seconds. If the popup about the connection is open, the player reconnects from there.
void MainSceneConnection::CheckSession() {
  if (Rooms::InLobby() && IsIdle() && !IsOpen<PopupLostConnectionView>()) RenewSession();
}

void MainSceneConnection::Reconnection(float seconds) {
  StartRoutine(ReconnectionC(seconds));
}

Routine MainSceneConnection::ReconnectionC(float seconds) {
  IsDisconnected = false;
  if (seconds > 0) co_await Seconds(seconds);  // otherwise, the menu would be visible for a frame
  ShowLoading(0);  // even if the client has already reconnected: popups wait until this disappears
  auto& backend = *PlayFabManager::Instance();
  if (backend.IsClientAuthenticated() && Own::Login().LoggedInUserInfo && Own::Profile()) {
    OnUserInfoLoaded();
  } else {  // even if the connection was lost while signing in: only a complete sign-in loads everything
    Own::Login().ReloginNeeded = true;
    backend.LogIn();
  }
}
