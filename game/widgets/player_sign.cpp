/*
 * Collects the name, picture and kill sign that represent the player, and puts kill signs and
 * pictures on widgets.
 */
#include "game/widgets/player_sign.h"

#include "engine/storage/json_kind.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/color_helper.h"

PlayerFace OwnFace() {
  PlayerFace face{.name = Own::Name(), .picture = FacebookController::Instance()->GetMyProfilePicture()};
  // Without a profile, the kill sign and its colour keep the defaults from PlayerFace.
  if (const auto profile = Own::Profile()) {
    face.killSign = profile->Progress.KillSign;
    face.killSignColor = profile->Progress.KillSignColor;
  }
  return face;
}

void ShowKillSign(const Ref<Image>& image, const std::string& sign, const std::string& color) {
  const auto sprite = PictureOf(sign);
  // Checked before any change, so an unknown sign leaves both the old sprite and the old tint.
  if (!sprite || !image) return;
  image->sprite = sprite;
  image->tint = kv_ColorHelper::HexToColor(color);
}

const std::vector<std::string>& KillSignColors() {
  // Static, so the file is read only on the first call. If that fails, white is the only colour.
  static const auto colors = Resources::ReadFile<std::vector<std::string>>("Configs/KillSignColors")
                                 .value_or(std::vector<std::string>{"FFFFFF"});
  return colors;
}

void ShowProfilePicture(const std::shared_ptr<Texture>& picture, const Ref<Image>& image,
                        const Ref<SceneObject>& frame, const Ref<Image>& killSign) {
  // The kill sign and the frame get opposite states, so one replaces the other.
  if (killSign) killSign->Owner().SetActive(!picture);
  if (frame) frame->SetActive(picture != nullptr);
  if (picture && image) image->sprite = std::make_shared<Sprite>(picture);
}
