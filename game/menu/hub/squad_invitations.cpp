// Playing with friends: the room where a squad gathers before its match, and the invitations to it.
#include "game/account/own.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/notification_stack.h"
#include "services/rooms/client.h"

MatchLobbyController* MainSceneConnection::MatchLobby() const {
  const auto* pages = Get<MenuPages>();
  return pages ? pages->Find<MatchLobbyController>() : nullptr;
}

MatchLobbyController* MainSceneConnection::OpenMatchLobby() const {
  auto* lobby = MatchLobby();
  return lobby && !lobby->Started() && lobby->Owner().ActiveSelf() ? lobby : nullptr;
}

void MainSceneConnection::CheckMatchLobbyRoom() {
  auto* lobby = MatchLobby();
  if (lobby && lobby->Owner().ActiveSelf()) lobby->CheckRoom();
}

// --- the host ---

// True if the player can invite friends before the match: on a server, and after the training. Other players
// can only join when the player starts the match from the squad's page.
bool MainSceneConnection::SquadGathersFirst() const {
  if (!Rooms::OthersCanCome()) return false;
  const auto* lobby = MatchLobby();
  const auto profile = Own::Profile();
  return lobby && !lobby->Started() && !lobby->Owner().ActiveSelf() && profile && !Own::IsInTournament() &&
         profile->Progress.TrainingCompleted;
}

void MainSceneConnection::GatherSquad() {
  const std::string roomName = NewRoomName();
  MatchLobby()->CurrentRoomSettings = {roomName, currentMatchId, currentGameMode, wasOwnGame};
  // Close them now, not later: while waiting, a popup may report a lost connection.
  PopupManager::Instance()->CloseAllPopups();
  ShowPending(CreateRoom(roomName, true));
  const auto show = [this] {
    ShowMatchLobby();
    ShowPending(false);
    HideLoading();  // after "Next match", a loading screen still covers the page
  };
  // Keep an invitation from another player. It may have arrived during the last match and still needs an
  // answer.
  const auto& held = Own::Login().Invitation();
  const bool isAsked = held && held->inviter != Own::Id() && !HasJoined(Own::Id(), *held);
  if (isAsked || !ResetInvitation(IfAlive(this, show), false)) show();
}

void MainSceneConnection::ShowMatchLobby() {
  _menuHUDController->HandleBack(true, false);
  MatchLobby()->Owner().SetActive(true);
}

// --- the guests ---

void MainSceneConnection::JoinMatchLobby() {
  if (auto* lobby = MatchLobby()) {
    const auto& rooms = Rooms::List();
    const auto room = std::ranges::find(rooms, lobby->CurrentRoomSettings.roomName, &RoomInfo::name);
    if (room != rooms.end() && room->players < room->maximum) {
      Rooms::Join(room->name);
      return;
    }
    lobby->OnJoinLobbyFailed();
  }
  RoomIsCheking = false;
  Log::Warning("JoinOrCreateRoom() cannot join matchLobby");
}

void MainSceneConnection::OnInvitationReceived() {
  const auto* lobby = MatchLobby();
  const auto profile = Own::Profile();
  if (!lobby || lobby->Started() || !profile || Own::IsInTournament() || !profile->Progress.TrainingCompleted)
    return;
  const auto& login = Own::Login();
  const bool isGuest = lobby->Owner().ActiveSelf() && login.LoggedInUserInfo && login.Invitation() &&
                       lobby->Inviter() != login.LoggedInUserInfo->playFabId;
  if (popupNotification && !isGuest) popupNotification->Show({}, login.Invitation(), MatchLobby());
}

// Requests that don't fit on the screen, or arrive while it is covered, are reported again later.
void MainSceneConnection::OnFriendInvitationReceived(const PlayFabLogin::FriendList& friends) {
  auto* lobby = MatchLobby();
  if (!popupNotification || !lobby || lobby->Started() || !Own::Profile() || Own::IsInTournament() ||
      IsLoaderShown())
    return;
  const int room = popupNotification->RoomForRequests();
  // Showing many requests takes minutes, so wait for the first page, where they cover nothing.
  if (std::ssize(friends) > room && !Get<MenuPages>()->IsHome()) return;
  const auto fitting = friends | std::views::take(room);
  const PlayFabLogin::FriendList shown(fitting.begin(), fitting.end());
  popupNotification->Show(shown, {}, lobby);
  Own::Login().RequestsWereShown(shown);
}

// Blocks the menu until there is an answer, so that the player can't start a match in the meantime.
void MainSceneConnection::AcceptInvitation(const std::string& inviter) {
  isAccepting = Own::Login().AcceptInvitation(inviter);
  if (!isAccepting) return;
  if (auto* lobby = OpenMatchLobby()) lobby->ForgetStart();
  ShowPending(true);
}

void MainSceneConnection::OnAcceptInvitationResult(const PlayFabLogin::MaybeInvitation& invitation,
                                                   int error) {
  isAccepting = false;
  ShowPending(false);
  auto* lobby = MatchLobby();
  if (!lobby || lobby->Started() || lobby->Owner().ActiveSelf() || Own::IsInTournament()) return;
  if (!invitation) {  // withdrawn, or an error, which opens the popup for a lost connection
    if (!error) ShowPopup<PopupMatchCanceledView>();
    return;
  }
  lobby->CurrentRoomSettings.roomName = invitation->room;
  ShowMatchLobby();
  lobby->Join();
}

// A host gives up all seats, a guest only their own.
bool MainSceneConnection::ResetInvitation(std::function<void()> onReset, bool applyLast) {
  PlayFabLogin& login = Own::Login();
  const auto invitation = login.Invitation();
  if (!invitation || !login.LoggedInUserInfo) return false;
  const std::string& own = login.LoggedInUserInfo->playFabId;
  if (invitation->inviter == own)
    return login.ResetInvitation(true, false, false, false, onReset, applyLast, false);
  const int seat = SeatOf(own, *invitation);
  if (seat < 0) return login.ApplyInvitation({}, onReset);
  return login.ResetInvitation(false, seat == 0, seat == 1, seat == 2, onReset, applyLast, true);
}
