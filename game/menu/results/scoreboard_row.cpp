// The row of one player in the table.
#include "engine/base/text.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/results/scoreboard.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/write_text.h"

// All rows listen to the same shared event, so each one must pick out its own picture by the
// address.
void PopupResultsItemView::WhenCreated() {
  FacebookController::OnProfilePictureLoaded.Add(this, &PopupResultsItemView::OnProfilePictureLoaded);
}

void PopupResultsItemView::SetCurLevel(int level) {
  if (!_curLevel) return;
  // A row is reused for other players, so this also shows the label again after a negative level
  // had hidden it.
  _curLevel->Owner().SetActive(level >= 0);
  if (level >= 0) WriteText(_curLevel, Format("{0:D2}", level));
}

void PopupResultsItemView::UpdateView(const std::string& killSign, const std::string& killSignColor,
                                      const std::string& avatarUrl, const std::string& playFabId) {
  // Compared before the address is overwritten. The table refills its rows twice a second, and
  // removing the picture each time would make it flicker.
  const bool isSomebodyElse = AvatarUrl != avatarUrl;
  AvatarUrl = avatarUrl;
  PlayFabId = playFabId;
  if (isSomebodyElse) ShowProfilePicture(nullptr, _fbImage, _fbMask, _killSign);
  // The new address is already stored, so the handler below can match the answer even if it comes
  // during this call.
  if (!avatarUrl.empty()) FacebookController::Instance()->LoadFacebookProfilePicture(avatarUrl, false, true);
  ShowKillSign(_killSign, killSign.empty() ? "image_killsign_00" : killSign,
               killSignColor.empty() ? "FFFFFF" : killSignColor);
}

void PopupResultsItemView::OnProfilePictureLoaded(const std::string& url,
                                                  const std::shared_ptr<Texture>& picture) {
  // A row without an address takes no picture, even if one is announced with an empty address.
  if (!AvatarUrl.empty() && url == AvatarUrl) ShowProfilePicture(picture, _fbImage, _fbMask, _killSign);
}

// Bots have no profile.
void PopupResultsItemView::OnMoreOptionsClick() {
  auto* profile = PopupManager::Instance()->GetRegisteredPopup<PopupPlayerProfileView>();
  if (PlayFabId.empty() || !profile)
    return PlatformUtil::ShowAlert("", Localization::GetValue("Player profile is unavailable now.", {}));
  profile->Show(PlayFabId);
}
