#include "game/menu/squad/match_lobby.h"

#include "engine/time/time.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/rooms/player_properties.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/widgets/navigation.h"
#include "services/rooms/client.h"

// --- opening and closing ---

void MatchLobbyController::_OnEnable() {
  mainSceneConnection = Owner().Root().Get<MainSceneConnection>();
  const auto& account = Own::Login().LoggedInUserInfo;
  currentPlayFabId = account ? account->playFabId : std::string();
  HearEvents();
  StartTimer("LoadFriends", 0, kLoadSeconds, &MatchLobbyController::LoadFriends);
  FillRecentPlayerItems();
  ForEachRow([](auto& row) { row.ActiveStateChanged(false, false); });
  UpdateView();
  tabsController->ToggleFirst();
  friendItems.ScrollToStart();
  notFriendItems.ScrollToStart();
}

// Repeated while the page is open, so that new friends appear in the list and can be invited.
void MatchLobbyController::LoadFriends() {
  Own::Login().GetFriendsList({}, {}, false);
}

void MatchLobbyController::HearEvents() {
  View().OnBtnStartClickEvent.Hear(this, &MatchLobbyController::OnStartBtn);
  PlayFabLogin& login = Own::Login();
  login.OnAcceptInvitationResult.Hear(this, &MatchLobbyController::OnAcceptInvitationResult);
  login.OnInvitePlayerResult.Hear(this, &MatchLobbyController::OnSquadChanged);
  login.OnResetInvitationResult.Hear(this, &MatchLobbyController::OnSquadChanged);
  PlayFabManager::OnInvitationUpdated.Hear(this, &MatchLobbyController::OnInvitationUpdated);
  login.OnFriendsListLoaded.Hear(this, &MatchLobbyController::OnFriendsListLoaded);
  login.OnUpdateUserOnlineStatus.Hear(this, &MatchLobbyController::OnUpdateUserOnlineStatus);
  Own::Store().OnAnotherUserDataLoaded.Hear(this, &MatchLobbyController::OnAnotherUserDataLoaded);
  FacebookController::OnProfilePictureLoaded.Hear(this, &MatchLobbyController::OnFBProfilePictureLoaded);
}

void MatchLobbyController::UpdateView() {
  invitationAttempts = 0;
  way = Way::None;
  const auto& invitation = Own::Login().Invitation();
  inviter = invitation && HasJoined(currentPlayFabId, *invitation) ? invitation->inviter : currentPlayFabId;
  sidebar->SetActive(IsHost());
  View().btnStart->SetActive(IsHost());
  View().btnWaiting->SetActive(!IsHost());
  inviterInfo = IsHost() ? OwnPlace() : SquadMemberItemInfo{.PlayFabId = inviter};
  inviterItem->UpdateView(inviterInfo);
  gameModeTextUpdated = false;
  UpdateSockets(invitation);
  StopRoutine(closing);
}

// Closes a popup whose question no longer matters, since the page can also close by itself.
template <class Popup>
static void CloseQuestion() {
  if (auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>()) popup->Close();
}

// Only ends this page's squad. An invitation that has arrived from another host in the meantime stays
// unanswered.
void MatchLobbyController::_OnDisable() {
  way = Way::None;
  StopTimer("LoadFriends");
  StopTimer("CheckFriends");
  if (!mainSceneConnection) return;
  CloseQuestion<PopupQuitLobbyView>();
  CloseQuestion<PopupGuestsNotReadyView>();
  const auto& held = Own::Login().Invitation();
  if (IsHost()) {  // also withdraws invitations that haven't been answered yet
    Own::Login().ResetInvitation(true, false, false, false, {}, false, false, inviter);
  } else if (held && held->inviter == inviter) {
    mainSceneConnection->ResetInvitation({}, false);
  }
}

void MatchLobbyView::OnBtnBackClick() {
  if (!AskFirst<PopupQuitLobbyView>([this] { OnBtnBackClick(); })) OnBtnBackClickEvent.Raise();
}

// MainSceneConnection accepts no other requests until the player is back in the lobby.
void MatchLobbyController::LeaveRoom() {
  if (!Rooms::IsConnected() || Rooms::InLobby()) return;
  mainSceneConnection->ShowPending(true);
  Rooms::Leave();
}

void MatchLobbyController::OnBackBtn() {
  LeaveRoom();
  MenuPageController::OnBackBtn();
}

void MatchLobbyController::CancelMatch() {
  // A host without guests has only lost the connection. No squad has ended, so don't show the popup.
  const bool isOwnAndEmpty = IsHost() && IsAlone();
  OnBackBtn();
  if (isOwnAndEmpty) return;
  PopupQueue::Add(PopupQueue::Turn::LeftSquad, [] { ShowPopup<PopupMatchCanceledView>(); });
}

void MatchLobbyController::OnHostLeft() {
  if (!IsHost()) CloseWithin(kRoomLostHost);
}

// Called several times after the host has left: the room and the backend both report it, in any order, and
// the room reports it again whenever another guest leaves. The earliest deadline counts.
void MatchLobbyController::CloseWithin(float seconds) {
  const double end = Time::Now() + seconds;
  if (closing && closesAt <= end) return;
  closesAt = end;
  StopRoutine(closing);
  closing = StartRoutine(CloseAfterMasterLeft(seconds));
}

Routine MatchLobbyController::CloseAfterMasterLeft(float seconds) {
  co_await Seconds(seconds);
  CancelMatch();
}

void MatchLobbyController::CheckRoom() {
  const auto& invitation = Own::Login().Invitation();
  const auto& rooms = Rooms::List();
  if (!invitation || std::ranges::find(rooms, invitation->room, &RoomInfo::name) == rooms.end())
    CancelMatch();
}

// --- joining the host's room ---

void MatchLobbyController::OnAcceptInvitationResult(const MaybeInvitation& invitation, int) {
  const auto profile = Own::Profile();
  if (!invitation || Started() || !profile || profile->Tournament.TournamentMode()) return;
  CurrentRoomSettings.roomName = invitation->room;
  UpdateView();
  Join();
}

void MatchLobbyController::Join() {
  way = Rooms::InLobby() ? Way::None : Way::ToHost;
  if (way == Way::ToHost && Rooms::IsConnected()) return LeaveRoom();
  mainSceneConnection->MatchLobbyJoin();  // connects first if there is no connection
}

void MatchLobbyController::OnJoinLobbyFailed() {
  CloseWithin(kHostMayReturn);
}

void MatchLobbyController::OnJoinedLobby() {
  if (way == Way::ToMatch) return StartCustom();
  if (way != Way::ToHost) return CancelMatch();  // the player has lost the connection to the room
  Join();
  gameModeTextUpdated = false;
}

// --- starting the match ---

void MatchLobbyController::ForgetStart() {
  if (way == Way::ToMatch) way = Way::None;
}

bool MatchLobbyController::IsAlone() const {
  return std::ranges::none_of(socketInfo, &SquadMemberItemInfo::IsActive);
}
bool MatchLobbyController::IsFull() const {
  return std::ranges::none_of(socketInfo, [](const auto& info) { return info.PlayFabId.empty(); });
}

void MatchLobbyController::OnStartBtn() {
  if (!Rooms::IsReady()) {
    StartRoutine(StartOnceReady());
    return;
  }
  if (IsAlone()) return StartAlone();
  if (AskWhetherToWait()) return;
  if (Rooms::InRoom() && Rooms::IsMaster()) {
    StartTogether();
  } else {
    StartCustom();
  }
}

// Waits until the room has been created.
Routine MatchLobbyController::StartOnceReady() {
  way = Way::ToMatch;
  mainSceneConnection->ShowPending(true);
  co_await Until([] { return Rooms::IsReady(); });
  if (way != Way::ToMatch) co_return;
  way = Way::None;
  OnStartBtn();
}

bool MatchLobbyController::IsSomebodyAwaited() const {
  return std::ranges::any_of(socketItems, [](const auto& item) { return item->IsWaiting(); });
}

bool MatchLobbyController::AskWhetherToWait() {
  return IsSomebodyAwaited() && AskFirst<PopupGuestsNotReadyView>([this] { OnStartBtn(); });
}

// The room where the squad has gathered becomes the match's room. Other players can then join it, too.
void MatchLobbyController::StartTogether() {
  way = Way::IntoMatch;
  Rooms::SetRoomProperties({{PropiertiesKeys::RoomClosed, false}});
  for (const PlayerPtr& player : Rooms::Players()) {
    if (player != Rooms::LocalPlayer()) player->SetProperties({{PropiertiesKeys::JoinedFromLobbyKey, true}});
  }
  TellAnalytics();
  mainSceneConnection->ShowLoading(CurrentRoomSettings.matchId);
  mainSceneConnection->OnCreatedRoom();
}

void MatchLobbyController::TellAnalytics() const {
  if (invitationAttempts > 0 && Rooms::Players().size() < 2)
    AnalyticsManager::Instance()->TrackFriendsMatchStartFailure();
  const auto& friends = friendItems.All();
  if (!friends.empty() && std::ranges::none_of(friends, [](const auto& row) { return row->IsOnline(); }))
    AnalyticsManager::Instance()->TrackFriendsOffline();
}

// Without guests, looks for a match that is already running instead.
void MatchLobbyController::StartAlone() {
  if (!Rooms::InRoom()) return StartCustom();
  way = Way::ToMatch;
  LeaveRoom();
}

void MatchLobbyController::StartCustom() {
  way = Way::IntoMatch;
  const auto& [roomName, matchId, gameMode, ownGame] = CurrentRoomSettings;
  mainSceneConnection->CheckRoom(matchId, ownGame, gameMode, false);
}
