// How a player is shown beside his name: by his kill sign, or by his profile picture once it has come. What
// other players send may be anything; a widget that is missing is passed over.
#pragma once

#include "engine/base/ref.h"

class Image;
class SceneObject;
class Texture;

// An unknown sign changes nothing.
void ShowKillSign(const Ref<Image>& image, const std::string& sign, const std::string& color);
// None: the kill sign stays. `frame` holds the picture.
void ShowProfilePicture(const std::shared_ptr<Texture>& picture, const Ref<Image>& image,
                        const Ref<SceneObject>& frame, const Ref<Image>& killSign);
