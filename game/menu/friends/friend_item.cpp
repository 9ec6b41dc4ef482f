#include "game/menu/friends/friend_item.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/current_league.h"
#include "game/menu/parts/whereabouts.h"
#include "services/rooms/client.h"

namespace Friends {

namespace {

bool Has(const FriendItem::Tags& tags, std::string_view tag) {
  return std::ranges::find(tags, tag) != tags.end();
}

void RefuseToJoin() {
  PlatformUtil::ShowAlert("", Localization::GetValue("Cannot join this match.", {}));
}

void OnBackInMenu() {
  ::Find<MainSceneConnection>()->OnMenuShown.Remove(OnBackInMenu);
  RefuseToJoin();
}

}

// --- the player's details ---

void FriendItem::UpdateView(const Player& player) {
  if (player.PlayFabId != Id()) userOnlineStatusInfo = {};
  ShowPlayer(player);
  levelText->text = "--";
  ShowLeague(0, iconImage, leagueName, ratingText);
  SwitchByTags(player.Tags);
}

void FriendItem::UpdateInfo(const AnotherPlayerInfo& info) {
  ShowDetails(info);
  levelText->text = Format("{0:00}", info.CurrentLevel);
  ShowLeague(info.Rating, iconImage, leagueName, ratingText);
}

// --- friendship ---

// If several tags match, the first one in kTypes counts.
FriendItem::Type FriendItem::TypeOf(const Tags& tags) {
  constexpr std::pair<const char*, Type> kTypes[]{
      {"outgoing", Type::Outgoing}, {"incoming", Type::Incoming}, {"blocked", Type::Blocked}};
  const auto type = std::ranges::find_if(kTypes, [&](const auto& one) { return Has(tags, one.first); });
  return type == std::end(kTypes) ? Type::Default : type->second;
}

void FriendItem::SwitchByTags(const Tags& newTags, bool isStranger) {
  tags = newTags;
  currentType = TypeOf(tags);
  const bool isFriend = currentType == Type::Default, isBlocked = currentType == Type::Blocked;
  Outgoing->SetActive(currentType == Type::Outgoing);
  Request->SetActive(currentType == Type::Incoming);
  BlackList->SetActive(isBlocked);
  waitingForApproval->SetActive(!isFriend && !isBlocked);
  inBlackList->SetActive(isBlocked);
  Add->SetActive(isStranger);
  Block->SetActive(isFriend);
  Delete->SetActive(!isStranger && (isFriend || isBlocked) && !Has(tags, "notFriend"));
  UpdateOnlineStatus(userOnlineStatusInfo);
}

void FriendItem::TakeOver(const FriendItem& other) {
  userOnlineStatusInfo = other.userOnlineStatusInfo;
  if (other.AvatarUrl() != AvatarUrl()) SetAvatar(other.AvatarUrl());
  SwitchByTags(other.tags);
}

// --- where the player is ---

// Shown only for friends and for players who are on none of the lists, not for requests or blocked players.
void FriendItem::UpdateOnlineStatus(const Status& status) {
  userOnlineStatusInfo = status;
  const Whereabouts where = WhereaboutsOf(status);
  const bool isTold = currentType == Type::Default;
  offlineStatus->SetActive(isTold && where == Whereabouts::Offline);
  onlineStatus->SetActive(isTold && where == Whereabouts::Online);
  inLobbyStatus->SetActive(isTold && where == Whereabouts::InLobby);
  inMatchStatus->SetActive(isTold && where == Whereabouts::InMatch);
  const RoomInfo* room = RoomOf(status);
  JoinMatch->SetActive(inMatchStatus->ActiveSelf() && room && MayJoin(*room) && !Add->ActiveSelf());
}

// Checks the room again, since the list of rooms may have changed since the button appeared.
void FriendItem::OnJoinMatchButtonClick() {
  const RoomInfo* room = inMatchStatus->ActiveSelf() ? RoomOf(userOnlineStatusInfo) : nullptr;
  const Ref<MainSceneConnection> hub = Owner().Root().Get<MainSceneConnection>();
  if (!room || !MayJoin(*room) || !hub) return RefuseToJoin();
  hub->ShowLoading(hub->GetMatchId(*room));
  hub->LeaveMenu([hub, roomName = room->name] {
    // Returning to the menu means that the match has ended or filled up in the meantime.
    hub->OnMenuShown.Add(OnBackInMenu);
    if (!Rooms::Join(roomName)) hub->HideLoading();
  });
}

// --- actions ---

void FriendItem::Do(Action action, const std::string& id) {
  const bool isSent = (Own::Login().*action)(id, true);
  auto* hub = ::Find<MainSceneConnection>();
  if (isSent && hub) hub->ShowPending(true);
}

void FriendItem::OnAddFriendButtonClick() {
  Do(&PlayFabLogin::RequestFriend);
}
void FriendItem::OnAcceptFriendButtonClick() {
  Do(&PlayFabLogin::AcceptFriend);
}
void FriendItem::OnDeclineButtonClick() {
  Do(&PlayFabLogin::DropRequest);
}
void FriendItem::OnUnblockFriendButtonClick() {
  Do(&PlayFabLogin::UnblockPlayer);
}
// By the time the player agrees, this row may show somebody else, or may have been destroyed.
void FriendItem::OnRemoveFriendButtonClick() {
  AskAbout<PopupDeleteFriendView>(Face(), [id = Id()] { Do(&PlayFabLogin::RemoveFriend, id); });
}
void FriendItem::OnBlockFriendButtonClick() {
  AskAbout<PopupBlockPlayerView>(Face(), [id = Id()] { Do(&PlayFabLogin::BlockPlayer, id); });
}

}
