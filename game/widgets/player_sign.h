// How players are displayed: by name, and with their kill sign or, once loaded, their profile picture. The
// functions accept any values, because these come from other players. They ignore widgets that are null.
#pragma once

#include "engine/base/ref.h"

class Image;
class SceneObject;
class Texture;

struct PlayerFace {
  std::string name;
  std::string killSign = "image_killsign_00", killSignColor = "FFFFFF";
  std::shared_ptr<Texture> picture;  // null: none, or not loaded yet
};
PlayerFace OwnFace();

// Does nothing if the sign doesn't exist.
void ShowKillSign(const Ref<Image>& image, const std::string& sign, const std::string& color);
// All colours that a kill sign can have, such as "E0002D", sorted by hue.
const std::vector<std::string>& KillSignColors();
// If `picture` is null, shows the kill sign instead. `frame` contains the picture.
void ShowProfilePicture(const std::shared_ptr<Texture>& picture, const Ref<Image>& image,
                        const Ref<SceneObject>& frame, const Ref<Image>& killSign);
