// The picture behind the first screen: towers against the evening sky.
#pragma once

#include "engine/storage/picture.h"

std::shared_ptr<Texture> PaintDusk(int width, int height);
