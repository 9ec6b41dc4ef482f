// Whom a row of a list is about: his name, his kill sign or picture, and the way to his profile.
#pragma once

#include "engine/scene/component.h"
#include "game/backend/account/playfab_login.h"
#include "game/match_ui/player_sign.h"

class Text;

class PlayerRow : public Component {
 public:
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;
  Ref<SceneObject> fbIcon;  // a friend from the social network

  const std::string& Id() const { return playFabId; }
  const PlayerFace& Face() const { return face; }
  bool IsFBFriend() const { return isFBFriend; }
  const std::string& AvatarUrl() const { return avatarUrl; }
  void ShowPicture(const std::shared_ptr<Texture>& picture);
  bool TryUpdateOnlineStatus() const;  // whether the backend was asked
  void OnMoreOptionsClick();

 protected:
  void ShowPlayer(const PlayFabLogin::PlayFabFriendInfo& player);
  void ShowDetails(const AnotherPlayerInfo& info);  // what it leaves empty stays as it was
  void SetAvatar(const std::string& url);

 private:
  void ShowFace() const;

  std::string playFabId, avatarUrl;
  PlayerFace face;
  bool isFBFriend = false;
};
