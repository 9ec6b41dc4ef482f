// A level seen from above, for maps.
#pragma once

#include "engine/level/level.h"
#include "engine/storage/picture.h"

struct MapPicture {
  std::shared_ptr<Texture> texture;  // z grows upwards, x to the right. None: nothing can be seen
  Rect area;                         // what it shows, in metres
};

// The higher, the lighter; water and glass in their own colours. Scenery beyond the solid blocks is cut off.
MapPicture PaintMap(const Level& level);
