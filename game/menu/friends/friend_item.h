// A row about another player, used for friends, requests, blocked players, recent teams and the search. It
// shows where the player is and offers actions such as blocking them. FriendList passes on the news about
// each player.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/parts/confirm_popups.h"
#include "game/menu/parts/player_row.h"

class LocalizationTextUI;

namespace Friends {

class FriendItem : public PlayerRow {
 public:
  // Outgoing: the player has sent them a friend request. Incoming: they have sent one.
  enum class Type { Default, Outgoing, Incoming, Blocked };
  using Player = PlayFabLogin::PlayFabFriendInfo;
  using Status = PlayFabLogin::UserOnlineStatusInfo;
  // The backend's tags for this friendship, such as "incoming"; often empty for friends.
  using Tags = std::vector<std::string>;

  Ref<Text> levelText, ratingText;
  Ref<Image> iconImage;  // the icon of the player's league
  Ref<LocalizationTextUI> leagueName;
  Ref<SceneObject> onlineStatus, offlineStatus, inLobbyStatus, inMatchStatus, waitingForApproval, inBlackList;
  Ref<SceneObject> JoinMatch;                     // shown while the player may join their match
  Ref<SceneObject> Outgoing, Request, BlackList;  // the parts that only rows of these types show
  Ref<SceneObject> Add, Delete, Block;

  static Type TypeOf(const Tags& tags);
  Type CurrentType() const { return currentType; }
  // True if the player is online, but not in a room. They can be invited then.
  bool IsOnline() const { return onlineStatus->ActiveSelf(); }

  void UpdateView(const Player& player);
  void SwitchByTags(const Tags& newTags, bool isStranger = false);  // stranger: on none of the lists
  void TakeOver(const FriendItem& other);  // copies what another row of the same player knows
  void UpdateInfo(const AnotherPlayerInfo& info);
  void UpdateOnlineStatus(const Status& status);

  void OnAddFriendButtonClick();
  void OnAcceptFriendButtonClick();
  void OnDeclineButtonClick();  // also withdraws a request that the player has sent
  void OnRemoveFriendButtonClick();
  void OnBlockFriendButtonClick();
  void OnUnblockFriendButtonClick();
  void OnJoinMatchButtonClick();

 private:
  using Action = bool (PlayFabLogin::*)(const std::string& id, bool getFriendsList);
  // Sends the request; the lists are updated when the backend answers.
  void Do(Action action) { Do(action, Id()); }
  static void Do(Action action, const std::string& id);

  Tags tags;
  Type currentType = Type::Default;
  Status userOnlineStatusInfo;
};

}
