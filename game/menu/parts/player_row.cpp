#include "game/menu/parts/player_row.h"

#include "engine/ui/image.h"
#include "game/backend/account/own.h"
#include "game/backend/social/facebook_controller.h"
#include "game/match_ui/player_sign.h"
#include "game/menu/parts/player_profile.h"

void PlayerRow::ShowPlayer(const PlayFabLogin::PlayFabFriendInfo& player) {
  playFabId = player.PlayFabId;
  SetName(player.Name);
  fbIcon->SetActive(player.isFBFriend);
  SetAvatar(player.AvatarUrl);
}

void PlayerRow::ShowDetails(const AnotherPlayerInfo& info) {
  if (!info.Name.empty()) SetName(info.Name);
  if (!info.KillSign.empty()) ShowKillSign(killsignIcon, info.KillSign, info.KillSignColor);
  if (!info.AvatarUrl.empty() && info.AvatarUrl != avatarUrl) SetAvatar(info.AvatarUrl);
}

void PlayerRow::SetName(const std::string& name) {
  nickname = name;
  ShowName(nickNameText, name);
}

// Until the picture has come, the kill sign stays.
void PlayerRow::SetAvatar(const std::string& url) {
  avatarUrl = url;
  ShowPicture(nullptr);
  if (!url.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(url, false, false);
}

void PlayerRow::ShowPicture(const std::shared_ptr<Texture>& picture) {
  ShowProfilePicture(picture, fbProfilePicture, fbProfilePictureMask, killsignIcon);
}

bool PlayerRow::TryUpdateOnlineStatus() const {
  if (playFabId.empty()) return false;
  Own::Login().UserOnlineStatus(playFabId);
  return true;
}

void PlayerRow::OnMoreOptionsClick() {
  ShowPlayerProfile(playFabId);
}
