// The players the host can invite. Their online status and details are requested from the backend, one player
// per second.
#include "game/account/own.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/squad_room_watch.h"
#include "game/widgets/navigation.h"

namespace {

using Friend = PlayFabLogin::PlayFabFriendInfo;

constexpr float kPeriod = 1;  // seconds between two requests
constexpr const char* kRecentTab = "Recent";

bool HasTag(const Friend& player, std::initializer_list<std::string_view> tags) {
  return std::ranges::find_first_of(player.Tags, tags) != player.Tags.end();
}
bool IsBlocked(const Friend& player) {
  return HasTag(player, {"blocked", "blocker"});
}
bool IsFriend(const Friend& player) {
  return !IsBlocked(player) && !HasTag(player, {"outgoing", "incoming"});
}

const Friend* FindIn(const PlayFabLogin::FriendList& players, const std::string& playFabId) {
  const auto player = std::ranges::find(players, playFabId, &Friend::PlayFabId);
  return player == players.end() ? nullptr : &*player;
}

}

// --- the rows ---

void MatchLobbyController::OnFriendsListLoaded(const PlayFabLogin::FriendList& friends) {
  const Friend* host = FindIn(friends, inviter);
  if (host && IsBlocked(*host)) return CancelMatch();  // whichever of the two has blocked the other
  SendBlockedAway(friends);  // before their rows are removed, which hides their places
  for (const Friend& player : friends) {
    if (IsFriend(player) && !friendItems.Find(player.PlayFabId)) AddRow(friendItems, player);
  }
  if (IsHost()) RemoveOldRows(friends);
  for (const auto& row : notFriendItems.All()) {
    if (const Friend* player = FindIn(friends, row->Id())) row->UpdateView(*player, *this);
  }
  StartTimer("CheckFriends", 0, kPeriod, &MatchLobbyController::CheckFriends);
  OnSquadChanged(Own::Login().Invitation());
}

// The page only shows squad members who have a row, so former friends keep theirs while they are in the
// squad. Not called for guests: they don't see the lists, and can't remove members whom they have blocked.
void MatchLobbyController::RemoveOldRows(const PlayFabLogin::FriendList& friends) {
  const auto hasPlace = [this](const std::string& playFabId) {
    return std::ranges::count(socketInfo, playFabId, &SquadMemberItemInfo::PlayFabId) > 0;
  };
  friendItems.RemoveIf([&](const auto& row) {
    const Friend* player = FindIn(friends, row.Id());
    return player ? IsBlocked(*player) : !hasPlace(row.Id());
  });
  notFriendItems.RemoveIf([&](const auto& row) {
    const Friend* player = FindIn(friends, row.Id());
    return player && IsBlocked(*player);
  });
}

// The backend has already freed their places. Otherwise, their games would only notice that seconds later.
void MatchLobbyController::SendBlockedAway(const PlayFabLogin::FriendList& friends) const {
  if (!IsHost()) return;
  for (const SquadMemberItemInfo& guest : socketInfo) {
    const Friend* player = guest.IsActive ? FindIn(friends, guest.PlayFabId) : nullptr;
    if (player && IsBlocked(*player)) SquadRoomWatch::SendAway(guest.PlayFabId);
  }
}

void MatchLobbyController::FillRecentPlayerItems() {
  const auto profile = Own::Profile();
  if (!profile) return;
  for (const RecentPlayer& recent : profile->Progress.RecentPlayers) {
    if (notFriendItems.Find(recent.PlayFabId)) continue;
    Friend player(recent.PlayFabId);
    player.Name = recent.Name;
    if (const auto* row = friendItems.Find(recent.PlayFabId)) {
      player.isFBFriend = row->IsFBFriend();
      player.AvatarUrl = row->AvatarUrl();
    }
    AddRow(notFriendItems, player);
  }
}

MatchLobby::FriendItem& MatchLobbyController::AddRow(MatchLobby::FriendItems& list, const Friend& player) {
  MatchLobby::FriendItem& row = list.Add(player, *this);
  Own::Store().CheckCachePlayerInfo(player.PlayFabId, true);
  return row;
}

// --- requests, one per second ---

void MatchLobbyController::CheckFriends() {
  if (!PlayerRow::MayPollStatus()) return;
  if (!IsHost()) CheckInvitationItems();
  const auto& tab = tabsController->CurrentTab;
  if (tab && tab->name == kRecentTab && notFriendItems.AskForNextStatus()) return;
  friendItems.AskForNextStatus();
}

// Guests also request the status of the squad's members. The answer contains their names, too.
void MatchLobbyController::CheckInvitationItems() {
  const auto& squad = Own::Login().Invitation();
  if (!squad) return;
  std::vector<std::string> members{squad->inviter};
  for (const auto& socket : SocketsOf(*squad)) members.push_back(socket ? socket->playFabId : std::string());
  for (std::size_t asked = 0; asked < members.size(); ++asked) {
    const std::string& member = members[checkSocketItemId];
    checkSocketItemId = (checkSocketItemId + 1) % members.size();
    if (AskForMember(member)) return;
  }
}

bool MatchLobbyController::AskForMember(const std::string& playFabId) {
  if (playFabId.empty() || playFabId == currentPlayFabId) return false;
  const auto* row = FindRow(playFabId);
  if (!row) row = &AddRow(notFriendItems, Friend(playFabId));
  return row->TryUpdateOnlineStatus();
}

// --- answers ---

void MatchLobbyController::ForEachRow(const std::function<void(MatchLobby::FriendItem& row)>& call) const {
  for (const auto* list : {&friendItems, &notFriendItems}) {
    for (const auto& row : list->All()) call(*row);
  }
}

// A player can be in both lists: a friend from a recent match.
void MatchLobbyController::ForRowsOf(const std::string& playFabId,
                                     const std::function<void(MatchLobby::FriendItem& row)>& call) const {
  ForEachRow([&](auto& row) {
    if (row.Id() == playFabId) call(row);
  });
}

void MatchLobbyController::OnAnotherUserDataLoaded(const std::string& playFabId,
                                                   const std::optional<AnotherPlayerInfo>& player) {
  if (!player) return;
  ForRowsOf(playFabId, [&player](auto& row) { row.UpdateView(*player); });
  OnSquadChanged(Own::Login().Invitation());  // the player may have a place in the squad
}

void MatchLobbyController::OnUpdateUserOnlineStatus(const std::string& playFabId,
                                                    const PlayFabLogin::UserOnlineStatusInfo& info) {
  ForRowsOf(playFabId, [&info](auto& row) { row.UpdateOnlineStatus(WhereaboutsOf(info)); });
}

void MatchLobbyController::OnFBProfilePictureLoaded(const std::string& url,
                                                    const std::shared_ptr<Texture>& picture) {
  ForEachRow([&](auto& row) {
    if (row.AvatarUrl() == url) row.ShowPicture(picture);
  });
}
