// A player among friends, requests and the blocked, in recent teams and in the search: who he is, where he
// is, and what can be done about him. Its list tells it what is heard of him.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/parts/confirm_popups.h"
#include "game/menu/parts/player_row.h"

class LocalizationTextUI;

namespace Friends {

class FriendItem : public PlayerRow {
 public:
  enum class Type { Default, Outgoing, Incoming, Blocked };  // the second one was asked, the third one asks
  using Player = PlayFabLogin::PlayFabFriendInfo;
  using Status = PlayFabLogin::UserOnlineStatusInfo;
  using Tags = std::vector<std::string>;  // what the backend notes of the two: none for friends

  Ref<Text> levelText, ratingText;
  Ref<Image> iconImage;  // of his league
  Ref<LocalizationTextUI> leagueName;
  Ref<SceneObject> onlineStatus, offlineStatus, inLobbyStatus, inMatchStatus, waitingForApproval, inBlackList;
  Ref<SceneObject> JoinMatch;                     // while his match is open to the player
  Ref<SceneObject> Outgoing, Request, BlackList;  // what only rows of these types have
  Ref<SceneObject> Add, Delete, Block;

  static Type TypeOf(const Tags& tags);
  Type CurrentType() const { return currentType; }
  bool IsOnline() const { return onlineStatus->ActiveSelf(); }  // and in no room: he can be invited

  void UpdateView(const Player& player);
  void SwitchByTags(const Tags& newTags);
  void EnableAddingFriends();              // for somebody who is on none of the lists
  void TakeOver(const FriendItem& other);  // what another row of the same player knows
  void UpdateInfo(const AnotherPlayerInfo& info);
  void UpdateOnlineStatus(const Status& status);

  void OnAddFriendButtonClick();
  void OnAcceptFriendButtonClick();
  void OnDeclineButtonClick();  // also takes an own request back
  void OnRemoveFriendButtonClick();
  void OnBlockFriendButtonClick();
  void OnUnblockFriendButtonClick();
  void OnJoinMatchButtonClick();

 private:
  using Action = bool (PlayFabLogin::*)(const std::string& id, bool getFriendsList);
  void Do(Action action);  // what follows from it, the lists learn from the backend

  Tags tags;
  Type currentType = Type::Default;
  Status userOnlineStatusInfo;
};

}
