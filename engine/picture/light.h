// The sun or a lamp.
#pragma once

#include "engine/picture/listed.h"
#include "engine/scene/scene_object.h"

class Light : public Listed<Light> {
 public:
  enum class Kind { Sun, Point };

  Kind kind = Kind::Point;  // a sun shines along its object's forward direction
  Color color;
  float intensity = 1;
  float range = 10;         // of point lights, in metres
  bool perPixel = true;     // false: per vertex
  bool inLightMap = false;  // already part of the level's light map, so it only lights moving objects
};
