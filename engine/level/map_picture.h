// Draws a level from above, for maps.
#pragma once

#include "engine/level/level.h"
#include "engine/storage/picture.h"

struct MapPicture {
  std::shared_ptr<Texture> texture;  // z points up, x to the right; null if there is nothing to see
  Rect area;                         // the area that it shows, in metres
};

// Higher places are lighter. Water and glass have their own colours. The picture ends at the outermost solid
// blocks.
MapPicture PaintMap(const Level& level);
