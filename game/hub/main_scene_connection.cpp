// Signing in and staying connected. Finding a room is in matchmaking.cpp, gathering a squad in
// squad_room.cpp, and what covers the screen meanwhile in loaders.cpp.
#include "game/hub/main_scene_connection.h"

#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/storage/settings.h"
#include "game/backend/account/own.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/player_settings_storage.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/platform/service_keys.h"
#include "game/menu/home/home.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/welcome/first_visit.h"
#include "game/tournament/game_on_manager.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kConsentKey = "RookfallGDPRIsRead";
constexpr float kReturnSeconds = 0.1f;  // after a match, before the connection is looked at

bool HasNickname() {
  return !Trim(Rooms::LocalPlayer()->nickname).empty();
}

template <class Popup>
bool IsOpen() {
  const auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  return popup && popup->Owner().ActiveSelf();
}

}

// --- start-up ---

void MainSceneConnection::WhenCreated() {
  const std::string application = Service::RealtimeApplicationId();
  Own::Login().PhotonAppId = application;
  Rooms::SetApplicationId(application);
  Rooms::SetOffline(false);  // the tutorial was
  Rooms::Leave();            // a squad's: the career or a cup opens the menu anew
  gameOnManager = Get<GameOnManager>();
  CoverMenu();
  if (Own::IsInTournament() && std::exchange(nextMatchId, 0) > 0) StartRoutine(NextTournamentMatch());

  isReturning = HasNickname() && Own::Profile();  // the tutorial leaves a name, but no profile
  _menuHUDController->Owner().SetActive(isReturning);
  if (!isReturning) return;
  _namePopupController->Owner().SetActive(false);
  StartRoutine(CheckConnectionSoon());
}

void MainSceneConnection::WhenStarted() {
  auto& backend = *PlayFabManager::Instance();
  if (isReturning) {
    Own::Profile()->updateNeeded = true;  // makes it known again, which shows the menu
  } else if (backend.IsClientAuthenticated()) {
    backend.PlayFabStore().SetPlayerSettings(nullptr);  // after a new name: the menu waits for a fresh one
    backend.PlayFabLogin().GetAccountInfo();
    backend.PlayFabStore().GetData();
  } else {
    backend.LogIn();
  }

  if (IsDisconnected) ShowPopupLostConnection();
}

void MainSceneConnection::WhenEnabled() {
  using Hub = MainSceneConnection;
  auto& backend = *PlayFabManager::Instance();
  backend.OnFriendInvitationReceivedEvent.Hear(this, &Hub::OnFriendInvitationReceived);
  backend.OnInvitationReceivedEvent.Hear(this, &Hub::OnInvitationReceived);
  PlayFabLogin& login = backend.PlayFabLogin();  // made here, if it is new: without it nobody signs in
  login.OnAcceptInvitationResult.Hear(this, &Hub::OnAcceptInvitationResult);
  login.OnUserInfoLoaded.Hear(this, &Hub::OnUserInfoLoaded);
  login.OnReadyConnectToPhoton.Hear(this, &Hub::OnReadyConnectToPhoton);
  login.OnPlayFabError.Hear(this, &Hub::OnBackendFailed);
  login.OnLinkSuccess.Hear(this, &Hub::OnLinkChanged);
  login.OnUnlinkSuccess.Hear(this, &Hub::OnLinkChanged);
  login.OnLoginFail.Hear(this, &Hub::OnBackendFailed);
  backend.PlayFabStore().OnPlayFabError.Hear(this, &Hub::OnStoreFailed);
  _playerSettingsStorage->OnDataLoaded.Hear(this, &Hub::OnPlayFabDataLoaded);
  _protectionRegulationPopupController->View().OnGDPREnd.Hear(this, &Hub::GDPREnd);
}

void MainSceneConnection::WhenDisabled() {
  RememberMatch();
  HideLoaders();
}

// --- from the account to the lobby ---

void MainSceneConnection::OnUserInfoLoaded() {
  // Whoever is still choosing his name goes on: the one that was proposed may be the account's already.
  const bool newUser = _namePopupController->Owner().ActiveSelf() || UpdatePlayerName().empty();
  if (Settings::GetInt(kConsentKey) != 0) {
    GDPREnd(newUser);
  } else {
    ShowProtectionRegulationPopup(newUser);
  }
}

std::string MainSceneConnection::UpdatePlayerName() {
  const auto& account = Own::Login().LoggedInUserInfo;
  if (!account) return {};
  Rooms::SetNickname(account->displayName);
  return account->displayName;
}

void MainSceneConnection::ShowProtectionRegulationPopup(bool newUser) {
  auto& popup = _protectionRegulationPopupController->View();
  popup.newUser = newUser;
  popup.Owner().SetActive(true);
  HideLoading();
}

void MainSceneConnection::GDPREnd(bool newUser) {
  _namePopupController->Owner().SetActive(newUser);  // it connects once he has a name
  if (newUser) {
    HideLoading();
  } else {
    ConnectPhoton();
  }
}

void MainSceneConnection::ConnectPhoton() {
  if (Rooms::IsConnecting()) return;
  if (Rooms::IsConnected()) {
    if (Own::Profile()) ShowUI();
    return;
  }
  ShowLoading(0);
  Own::Login().ConnectToPhoton();
}

// The server may be updated at any moment. A ticket opens only the rooms of the server that gave it: whoever
// has one, and hears the version after that, can't enter a newer one.
void MainSceneConnection::OnReadyConnectToPhoton(const std::string& userName, const std::string& authToken) {
  const auto enter = [this, userName, authToken] { EnterLobby(userName, authToken); };
  const auto noAnswer = [this] { OnBackendFailed(); };
  PlayFabManager::Instance()->IfUpToDate(IfAlive(this, enter), IfAlive(this, noAnswer));
}

void MainSceneConnection::EnterLobby(const std::string& userName, const std::string& authToken) {
  if (Rooms::IsConnecting() || Rooms::IsConnected()) return;
  if (UpdatePlayerName().empty()) Rooms::SetNickname(userName);
  Rooms::SetTicket(userName, authToken);
  Rooms::Connect(Application::VersionText() + "_Universal");  // only players of one version meet
  UpdateRegionText();
}

void MainSceneConnection::WhenLobbyJoined() {
  IsDisconnected = false;  // whichever way he has come back: until then no loader shows
  RoomIsCheking = false;   // also after a room that has filled up meanwhile
  if (auto* lobby = OpenMatchLobby()) lobby->OnJoinedLobby();
  ShowPending(false);
  if (Own::Profile() && !RepeatRequest()) ShowUI();
  OnJoinedLobbyEvent.Raise();
}

void MainSceneConnection::OnPlayFabDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) {
  if (settings)
    AppController::Instance()->Model()->InputSettings().SetIsTournament(
        settings->Tournament.TournamentMode());
  PromoIapManager::Instance()->GetPlacementsManager().OnUpdatePlayFabData();
  if (Rooms::InLobby() && nextMatchId < 1) ShowUI();
}

void MainSceneConnection::ShowUI() {
  if (Rooms::InLobby()) Own::Login().SetPlayerLastRoomName("");
  if (Own::Profile()) {
    careerGO->SetActive(!Own::IsInTournament());
    tournamentGO->SetActive(Own::IsInTournament());
  }
  _menuHUDController->Owner().SetActive(true);
  UpdateRegionText();
  HideLoading();
}

void MainSceneConnection::UpdateRegionText() {
  if (const auto home = _menuHUDController->View().HomeController()) home->UpdateRegionText();
}

void MainSceneConnection::OnLinkChanged() {
  ShowLoading(0);
  Own::Login().GetAccountInfo();
}

// --- losing the connection, and finding it again ---

void MainSceneConnection::OnBackendFailed() {
  LastDisconnectCause = 0;
  ShowPopupLostConnection();
}

// Without a profile there is no menu: it was the load that failed.
void MainSceneConnection::OnStoreFailed() {
  if (!Own::Profile()) OnBackendFailed();
}

void MainSceneConnection::OnConnectionLost(int cause) {
  LastDisconnectCause = cause;
  RoomIsCheking = wantsOwnRoom = false;
  if (cause == static_cast<int>(Cause::MakesRoom)) return Reconnection(kReturnSeconds);  // he only waited
  ShowPopupLostConnection();
  CheckMatchLobbyRoom();
}

void MainSceneConnection::ShowPopupLostConnection() {
  // All that waits lies above it and would take its clicks.
  HideLoaders();
  isAccepting = false;
  ShowPending(false);
  // Whoever reads that his account is in use elsewhere knows why.
  if (!IsOpen<PopupAlreadyLoggedInView>()) ShowPopup<PopupLostConnectionView>();
}

void MainSceneConnection::WhenPaused(bool paused) {
  if (paused) {
    if (Rooms::IsConnected()) Rooms::Disconnect();
  } else if (HasNickname()) {
    if (!IsOpen<PopupLostConnectionView>()) CheckConnection(false);  // otherwise he says when
    CheckMatchLobbyRoom();
  }
}

// Out of a room the client comes back into the lobby by itself.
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
  if (CheckConnection(RoomIsCheking)) RepeatRequest();
}

void MainSceneConnection::Reconnection(float seconds) {
  StartRoutine(ReconnectionC(seconds));
}

Routine MainSceneConnection::ReconnectionC(float seconds) {
  IsDisconnected = false;
  co_await Seconds(seconds);
  ShowLoading(0);  // the menu's news come when it goes, also when the client is back already
  auto& backend = *PlayFabManager::Instance();
  if (backend.IsClientAuthenticated() && Own::Login().LoggedInUserInfo && Own::Profile()) {
    OnUserInfoLoaded();
  } else {  // also when the line was lost in the middle of it: only a whole sign-in brings what is missing
    Own::Login().ReloginNeeded = true;
    backend.LogIn();
  }
}
