// The players whom a squad's host may invite: one row for each.
#pragma once

#include "engine/scene/template.h"
#include "game/backend/account/playfab_login.h"

class Image;
class MatchLobbyController;
class ScrollView;
class Text;
class Texture;

namespace MatchLobby {

class FriendItem : public Component {
 public:
  Ref<Text> nickNameText;
  Ref<SceneObject> fbIcon;  // a friend from the social network
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;
  Ref<SceneObject> onlineStatus, offlineStatus;
  Ref<SceneObject> btnInvite, waitingForResponse;

  const std::string& Id() const { return playFabId; }
  const std::string& Nickname() const { return nickname; }
  const std::string& AvatarUrl() const { return avatarUrl; }
  bool IsOnline() const { return isOnline; }
  bool IsFBFriend() const { return fbIcon->ActiveSelf(); }

  void UpdateView(const PlayFabLogin::PlayFabFriendInfo& player, MatchLobbyController& lobby);
  void UpdateView(const AnotherPlayerInfo& player);  // what it leaves empty stays as it was
  void UpdateOnlineStatus(bool online);              // who comes online moves above those who aren't
  void ShowPicture(const std::shared_ptr<Texture>& picture);
  void ActiveStateChanged(bool active, bool waiting);  // in the squad; asked, but without an answer yet
  bool TryUpdateOnlineStatus() const;                  // whether the backend was asked

  void OnInviteFriendButtonClick();
  void OnMoreOptionsClick();

 private:
  void SetName(const std::string& name);
  void SetAvatar(const std::string& url);
  void StopWaiting() { waiting = false; }  // the next status shows it

  std::string playFabId, nickname, avatarUrl;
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
