// The fog and ambient light of a scene. Reset when another scene is loaded.
#pragma once

#include "engine/picture/light.h"
#include "engine/picture/roofs.h"

class Renderer;

struct Air {
  bool fog = false;
  Color fogColor{0.5f, 0.5f, 0.5f};
  float fogDensity = 0.01f;

  // False: the sky's colour comes from all directions. True: it comes from above, and the sky's and ground's
  // colours are multiplied by the equator's.
  bool threeColors = false;
  Color ambientSky{0.5f, 0.5f, 0.5f}, ambientEquator{0.5f, 0.5f, 0.5f}, ambientGround{0.5f, 0.5f, 0.5f};
  Ref<Light> sun;
  Ref<Renderer> sky;  // its material's "_Lerp_Layer_4" is 1 without clouds; "_ColorTint" colours the sky
  Roofs roofs;        // below them, it doesn't rain

  static Air& Current();
};
