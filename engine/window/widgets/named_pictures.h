// Pictures that the game uses by name: portraits of its own models, and small outlines.
#pragma once

#include "engine/window/text/atlas.h"

// Finds the picture for a sprite without a texture by the sprite's resource path, such as
// "Textures/GUI/Images_Items/arrow". Draws it into the atlas when it is first needed. Empty if there is no
// such picture.
std::optional<AtlasPlace> PictureByName(Atlas& atlas, const std::string& path);
