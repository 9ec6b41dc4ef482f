// The light in a picture. Colours are amounts of light.
#pragma once

#include "engine/window/gpu/gpu.h"
#include "engine/window/world/eye.h"

class Renderer;

struct Weather {
  Vec3 sky{0}, horizon{0}, ground{0};    // what is visible above, around and below
  Vec3 ambientSky{0}, ambientGround{0};  // the light that comes from there
  Vec3 sun{0}, sunDirection{0, 1, 0};    // points towards the sun
  Vec3 fog{0};
  float fogDensity = 0;
  float clouds = 0, wet = 0;  // 0 to 1: how overcast the sky is, and how wet the ground

  static Weather Now();                   // of the current scene
  static Weather Studio(const Eye& eye);  // for portraits and previews

  void Set(const GpuProgram& program) const;  // for the program in use

 private:
  void TakeSky(const Renderer& dome);
};

Vec3 LightOf(const Color& color);
