// The pictures that the game asks for by name: portraits of its own models, and small outlines.
#pragma once

#include "engine/window/atlas.h"

// By the resource path of a sprite without a texture, such as "Textures/GUI/Images_Items/arrow". Drawn into
// the atlas when first asked for, never inside the drawing of widgets; none when there is no such picture.
std::optional<AtlasPlace> PictureByName(Atlas& atlas, const std::string& path);
