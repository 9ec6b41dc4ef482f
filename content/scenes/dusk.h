// The picture behind the first screen: towers against the evening sky.
#pragma once

#include "engine/storage/picture.h"

inline constexpr Color kNight{0.03f, 0.045f, 0.085f};  // its upper edge

std::shared_ptr<Texture> PaintDusk(int width, int height);
