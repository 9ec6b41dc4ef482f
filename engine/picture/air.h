// What lies between the things of a scene: fog and ambient light. It starts afresh with each scene.
#pragma once

#include "engine/picture/light.h"
#include "engine/picture/roofs.h"

class Renderer;

struct Air {
  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f};
  float fogDensity = 0.01f;

  // Else the sky's colour comes from everywhere. Those from above and below are shares of the equator's.
  bool threeColors = false;
  Color ambientSky{0.5f, 0.5f, 0.5f}, ambientEquator{0.5f, 0.5f, 0.5f}, ambientGround{0.5f, 0.5f, 0.5f};
  Ref<Light> sun;
  Ref<Renderer> sky;  // its material's "_Lerp_Layer_4" is 1 without clouds, "_ColorTint" colours the sky
  Roofs roofs;        // keep the rain out

  static Air& Current();
};
