// The friends list on the player's own profile page.
#pragma once

#include "game/account/playfab_login.h"
#include "game/menu/parts/rows.h"

class Image;
class ScrollView;
class Text;

class SocialFriendItem : public Component {
 public:
  // State of the friend's details: not requested yet (Waiting), requested (Loading) or shown (Loaded).
  enum class Status { None, Waiting, Loading, Loaded };

  Ref<Text> nickNameText, levelText, ratingText;
  Ref<Image> killsignIcon, iconImage;  // iconImage shows the friend's league
  Ref<SceneObject> onlineStatus, offlineStatus;

  const std::string& Id() const { return PlayFabId; }
  void UpdateView(const std::string& playFabId, const std::string& name);
  void UpdateInfo(const AnotherPlayerInfo& info);
  void UpdateOnlineStatus(bool isOnline);
  bool RequestData();  // returns true if it sent a request

 private:
  std::string PlayFabId;
  Status CurrentStatus = Status::None;
};

class SocialFriendsList : public Component {
 public:
  Rows<SocialFriendItem> rows;
  Ref<ScrollView> scrollRect;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void Load();  // repeated until the friends have loaded
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);
  void CheckFriends();  // requests the details of the next friend without any
  SocialFriendItem* Find(const std::string& id) const;
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnUpdateUserOnlineStatus(const std::string& id, const PlayFabLogin::UserOnlineStatusInfo& status);
};
