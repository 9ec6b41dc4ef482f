// How a player is shown: by his name, and beside it by his kill sign, or by his profile picture once it has
// come. What other players send may be anything; a widget that is missing is passed over.
#pragma once

#include "engine/base/ref.h"

class Image;
class SceneObject;
class Texture;

struct PlayerFace {
  std::string name;
  std::string killSign = "image_killsign_00", killSignColor = "FFFFFF";
  std::shared_ptr<Texture> picture;  // none: he has none, or it hasn't come yet
};
PlayerFace OwnFace();

// An unknown sign changes nothing.
void ShowKillSign(const Ref<Image>& image, const std::string& sign, const std::string& color);
// Those that it can have, by hue: "E0002D".
const std::vector<std::string>& KillSignColors();
// None: the kill sign stays. `frame` holds the picture.
void ShowProfilePicture(const std::shared_ptr<Texture>& picture, const Ref<Image>& image,
                        const Ref<SceneObject>& frame, const Ref<Image>& killSign);
