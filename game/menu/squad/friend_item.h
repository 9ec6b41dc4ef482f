// The players whom a squad's host may invite: one row for each.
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
  void UpdateOnlineStatus(Whereabouts where);          // who comes online moves above those who aren't
  void ActiveStateChanged(bool active, bool waiting);  // in the squad; asked, but without an answer yet

  void OnInviteFriendButtonClick();

 private:
  void StopWaiting() { waiting = false; }  // the next status shows it

  Ref<MatchLobbyController> matchLobbyController;
  bool isOnline = false, isActive = false, waiting = false;
};

// A list of them, in the order of their coming, but first those who are online.
class FriendItems {
 public:
  std::shared_ptr<Template> friendItemTemplate;
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> emptyListHint;

  const std::vector<Ref<FriendItem>>& All() const { return rows_; }
  FriendItem* Find(const std::string& playFabId) const;
  FriendItem& Add(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby);
  void RemoveIf(const std::function<bool(const FriendItem& row)>& unwanted);
  bool AskForNextStatus();  // of one after the other; false: there is nobody
  void ScrollToStart() const;

 private:
  std::vector<Ref<FriendItem>> rows_;
  std::size_t next_ = 0;  // whose status is asked for
};

}
