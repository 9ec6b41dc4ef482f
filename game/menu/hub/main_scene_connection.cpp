// Signing in and connecting. See lost_connection.cpp for connecting again, matchmaking.cpp for finding a
// room, squad_invitations.cpp for gathering a squad, and loaders.cpp for the loading screens.
#include "game/menu/hub/main_scene_connection.h"

#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/storage/settings.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/platform/service_keys.h"
#include "game/menu/hub/first_visit.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/tournament/game_on_manager.h"
#include "services/rooms/client.h"

namespace {

constexpr const char* kConsentKey = "RookfallGDPRIsRead";
constexpr float kSessionPeriod = 3;  // seconds between checks whether the player is still signed in

}

// --- start-up ---

void MainSceneConnection::WhenCreated() {
  const std::string application = Service::RealtimeApplicationId();
  Own::Login().PhotonAppId = application;
  Rooms::SetApplicationId(application);
  Rooms::SetOffline(false);  // the tutorial is offline
  Rooms::Leave();            // the player may still be in a squad's room
  gameOnManager = Get<GameOnManager>();
  const bool isNextDue = Own::IsInTournament() && std::exchange(nextMatchId, 0) > 0;
  if (isNextDue) currentMatchId = AnyMap();  // so that the loading screen already shows its arena
  CoverMenu();
  if (isNextDue) nextTournamentMatch = StartRoutine(NextTournamentMatch());
  StartTimer("Session", kSessionPeriod, kSessionPeriod, &MainSceneConnection::CheckSession);

  isReturning = HasNickname() && Own::Profile();  // the tutorial sets a name, but leaves no profile
  _menuHUDController->Owner().SetActive(isReturning);
  if (!isReturning) return;
  _namePopupController->Owner().SetActive(false);
  StartRoutine(CheckConnectionSoon());
}

void MainSceneConnection::WhenStarted() {
  auto& backend = *PlayFabManager::Instance();
  if (isReturning) {
    Own::Profile()->updateNeeded = true;  // raises OnDataLoaded again, which shows the menu
  } else if (backend.IsClientAuthenticated()) {
    backend.PlayFabStore().SetPlayerSettings(nullptr);  // the menu waits until it has been loaded again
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
  PlayFabLogin& login = backend.PlayFabLogin();  // creates it if necessary, because signing in needs it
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
  // If the player is still choosing a name, let them finish: the account may already have the suggested one.
  const bool newUser = _namePopupController->Owner().ActiveSelf() || UpdatePlayerName().empty();
  if (Settings::GetInt(kConsentKey) != 0) {
    GDPREnd(newUser);
  } else {
    ShowProtectionRegulationPopup(newUser);
  }
}

bool MainSceneConnection::HasNickname() {
  return !Trim(Rooms::LocalPlayer()->nickname).empty();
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
  _namePopupController->Owner().SetActive(newUser);  // this popup connects once the player has a name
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

// The server may be updated at any time, and a ticket is only valid for the server that issued it. Checking
// the version after receiving the ticket makes sure that the player can't enter the rooms of a newer server.
void MainSceneConnection::OnReadyConnectToPhoton(const std::string& userName, const std::string& authToken) {
  const auto enter = [this, userName, authToken] { EnterLobby(userName, authToken); };
  const auto noAnswer = [this] { OnBackendFailed(); };
  PlayFabManager::Instance()->IfUpToDate(IfAlive(this, enter), IfAlive(this, noAnswer));
}

void MainSceneConnection::EnterLobby(const std::string& userName, const std::string& authToken) {
  if (Rooms::IsConnecting() || Rooms::IsConnected()) return;
  if (UpdatePlayerName().empty()) Rooms::SetNickname(userName);
  Rooms::SetTicket(userName, authToken);
  Rooms::Connect(Application::VersionText() + "_Universal");  // only players with the same version meet
}

void MainSceneConnection::WhenLobbyJoined() {
  IsDisconnected = false;  // while this is set, no loading screen appears
  RoomIsCheking = false;   // joining a room may have failed because it was full
  if (auto* lobby = OpenMatchLobby()) lobby->OnJoinedLobby();
  ShowPending(false);
  if (Own::Profile() && !RepeatRequest()) ShowUI();
  OnJoinedLobbyEvent.Raise();
}

void MainSceneConnection::OnPlayFabDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) {
  if (settings)
    AppController::Instance()->Model()->InputSettings().SetIsTournament(
        settings->Tournament.TournamentMode());
  if (Rooms::InLobby() && nextMatchId < 1) ShowUI();
}

void MainSceneConnection::ShowUI() {
  if (Rooms::InLobby()) Own::Login().SetPlayerLastRoomName("");
  if (Own::Profile()) {
    careerGO->SetActive(!Own::IsInTournament());
    tournamentGO->SetActive(Own::IsInTournament());
  }
  _menuHUDController->Owner().SetActive(true);
  HideLoading();
}

void MainSceneConnection::OnLinkChanged() {
  ShowLoading(0);
  Own::Login().GetAccountInfo();
}
