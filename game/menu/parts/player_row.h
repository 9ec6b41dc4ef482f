// A list row about a player: shows their name and their kill sign or profile picture, and opens their
// profile.
#pragma once

#include "engine/scene/component.h"
#include "game/account/playfab_login.h"
#include "game/widgets/player_sign.h"

class Text;

class PlayerRow : public Component {
 public:
  Ref<Text> nickNameText;
  Ref<Image> killsignIcon, fbProfilePicture;
  Ref<SceneObject> fbProfilePictureMask;
  Ref<SceneObject> fbIcon;  // marks a friend from the social network

  const std::string& Id() const { return playFabId; }
  const PlayerFace& Face() const { return face; }
  bool IsFBFriend() const { return isFBFriend; }
  const std::string& AvatarUrl() const { return avatarUrl; }
  void ShowPicture(const std::shared_ptr<Texture>& picture);
  bool TryUpdateOnlineStatus() const;  // returns true if it sent a request
  // False while the backend owes an answer. Regular requests should then skip a turn: with a slow backend,
  // they would pile up and delay everything that the player does.
  static bool MayPollStatus();
  void OnMoreOptionsClick();

 protected:
  void ShowPlayer(const PlayFabLogin::PlayFabFriendInfo& player);
  void ShowDetails(const AnotherPlayerInfo& info);  // empty fields don't change the row
  void SetAvatar(const std::string& url);

 private:
  void ShowFace() const;

  std::string playFabId, avatarUrl;
  PlayerFace face;
  bool isFBFriend = false;
};
