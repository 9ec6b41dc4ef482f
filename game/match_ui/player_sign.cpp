/*
 * Fills the widgets that show a player, with either his tinted kill sign or his profile picture.
 */
#include "game/match_ui/player_sign.h"

#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "game/framework/services/color_helper.h"

void ShowKillSign(const Ref<Image>& image, const std::string& sign, const std::string& color) {
  const auto sprite = Resources::Load<Sprite>("Textures/GUI/Images_Killsigns/" + sign);
  // Checked before the first write, so an unknown sign can't leave the old sprite in the new
  // colour.
  if (!sprite || !image) return;
  image->sprite = sprite;
  image->tint = kv_ColorHelper::HexToColor(color);
}

void ShowProfilePicture(const std::shared_ptr<Texture>& picture, const Ref<Image>& image,
                        const Ref<SceneObject>& frame, const Ref<Image>& killSign) {
  // Sign and frame always get opposite states.
  if (killSign) killSign->Owner().SetActive(!picture);
  if (frame) frame->SetActive(picture != nullptr);
  if (picture && image) image->sprite = std::make_shared<Sprite>(picture);
}
