// The player's friends on his own page.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "game/menu/parts/rows.h"

class Image;
class ScrollView;
class Text;

class SocialFriendItem : public Component {
 public:
  enum class Status { None, Waiting, Loading, Loaded };  // his details aren't asked for, are, or stand here

  Ref<Text> nickNameText, levelText, ratingText;
  Ref<Image> killsignIcon, iconImage;  // the latter is his league's
  Ref<SceneObject> onlineStatus, offlineStatus;

  const std::string& Id() const { return PlayFabId; }
  void UpdateView(const std::string& playFabId, const std::string& name);
  void UpdateInfo(const AnotherPlayerInfo& info);
  void UpdateOnlineStatus(bool isOnline);
  bool RequestData();  // whether there was something to ask for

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
  void Load();  // again and again, until the friends are there
  void OnFriendsListLoaded(const PlayFabLogin::FriendList& friends);
  void CheckFriends();  // asks for the details of one who lacks them
  SocialFriendItem* Find(const std::string& id) const;
  void OnAnotherUserDataLoaded(const std::string& id, const std::optional<AnotherPlayerInfo>& info);
  void OnUpdateUserOnlineStatus(const std::string& id, const PlayFabLogin::UserOnlineStatusInfo& status);
};
