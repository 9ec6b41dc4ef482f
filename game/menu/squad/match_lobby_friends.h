// The list of players the host can invite into the squad.
#pragma once

#include "engine/scene/template.h"
#include "game/menu/parts/player_row.h"
#include "game/menu/parts/whereabouts.h"

class MatchLobbyController;
class ScrollView;

namespace MatchLobby {

class FriendItem : public PlayerRow {
 public:
  Ref<SceneObject> onlineStatus, inMatchStatus, offlineStatus;
  Ref<SceneObject> btnInvite, waitingForResponse;

  bool IsOnline() const { return isOnline; }

  void UpdateView(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby);
  void UpdateView(const AnotherPlayerInfo& player) { ShowDetails(player); }
  void UpdateOnlineStatus(Whereabouts where);  // moves players who come online above those who are offline
  // `active`: the player is in the squad. `waiting`: they are invited, but haven't answered yet.
  void ActiveStateChanged(bool active, bool waiting);
  void ShowInviteButton();  // shows it if the player can be invited now, and hides it otherwise

  void OnInviteFriendButtonClick();

 private:
  void StopWaiting();

  Ref<MatchLobbyController> matchLobbyController;
  bool isOnline = false, isActive = false, waiting = false;
};

// The rows of one list. Players who are online come first.
class FriendItems {
 public:
  std::shared_ptr<Template> friendItemTemplate;
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> emptyListHint;

  const std::vector<Ref<FriendItem>>& All() const { return rows_; }
  FriendItem* Find(const std::string& playFabId) const;
  FriendItem& Add(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby);
  void RemoveIf(const std::function<bool(const FriendItem& row)>& unwanted);
  bool AskForNextStatus();  // asks for one player per call; returns false if it sent no request
  void ScrollToStart() const;

 private:
  std::vector<Ref<FriendItem>> rows_;
  std::size_t next_ = 0;  // index of the next row to ask for
};

}
