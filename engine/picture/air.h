// What lies between the things of a scene: fog and ambient light. It starts afresh with each scene.
#pragma once

#include "engine/picture/light.h"

struct Air {
  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f};
  float fogDensity = 0.01f;

  bool threeColors = false;  // else the sky's colour comes from everywhere
  Color ambientSky{0.5f, 0.5f, 0.5f}, ambientEquator{0.5f, 0.5f, 0.5f}, ambientGround{0.5f, 0.5f, 0.5f};
  Ref<Light> sun;

  static Air& Current();
};
