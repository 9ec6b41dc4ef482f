/*
 * Keeps what a list row knows about one player and draws it. ShowPlayer() comes first and sets the
 * identity; ShowDetails() adds what is learnt later. Both gather name and kill sign in `face`,
 * which ShowFace() draws. This class starts the loading of a picture but doesn't listen for its
 * end: the picture has to be brought in through ShowPicture().
 */
#include "game/menu/parts/player_row.h"

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/social/facebook_controller.h"
#include "game/menu/parts/player_profile.h"

void PlayerRow::ShowPlayer(const PlayFabLogin::PlayFabFriendInfo& player) {
  // A row can be reused for another player, whose kill sign isn't known yet; the old one must not
  // stay. For the same player it is kept, so refreshing the list doesn't blank it.
  if (player.PlayFabId != playFabId) face = {};
  playFabId = player.PlayFabId;
  face.name = player.Name;
  ShowFace();
  isFBFriend = player.isFBFriend;
  fbIcon->SetActive(isFBFriend);
  SetAvatar(player.AvatarUrl);
}

void PlayerRow::ShowDetails(const AnotherPlayerInfo& info) {
  if (!info.Name.empty()) face.name = info.Name;
  if (!info.KillSign.empty()) {
    // Sign and colour change together, so a new sign never has the old one's colour.
    face.killSign = info.KillSign;
    face.killSignColor = info.KillSignColor;
  }
  ShowFace();
  // An unchanged address is skipped, or the loaded picture would give way to the kill sign and
  // load again.
  if (!info.AvatarUrl.empty() && info.AvatarUrl != avatarUrl) SetAvatar(info.AvatarUrl);
}

void PlayerRow::ShowFace() const {
  nickNameText->text = face.name;
  ShowKillSign(killsignIcon, face.killSign, face.killSignColor);
}

// Shows the kill sign until the picture has loaded.
void PlayerRow::SetAvatar(const std::string& url) {
  avatarUrl = url;
  // Cleared before the request, so that a picture delivered during the call isn't wiped out.
  ShowPicture(nullptr);
  if (!url.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(url, false, false);
}

void PlayerRow::ShowPicture(const std::shared_ptr<Texture>& picture) {
  face.picture = picture;
  ShowProfilePicture(picture, fbProfilePicture, fbProfilePictureMask, killsignIcon);
}

bool PlayerRow::TryUpdateOnlineStatus() const {
  // A row that has not been given a player has nobody to ask about.
  if (playFabId.empty()) return false;
  Own::Login().UserOnlineStatus(playFabId);
  return true;
}

bool PlayerRow::MayPollStatus() {
  return BackendClient::Shared().SilentSeconds() == 0;
}

void PlayerRow::OnMoreOptionsClick() {
  ShowPlayerProfile(playFabId);
}
