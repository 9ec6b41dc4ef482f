#include "engine/window/surfaces.h"

#include "engine/time/time.h"
#include "engine/window/solid_shaders.h"

namespace {

constexpr int kShadowUnit = 2;
constexpr int kShadersWithGrain = 200;

}

Surfaces::Surfaces()
    : program_(solid_shaders::kVertex, std::string(solid_shaders::kAir) + solid_shaders::kSurface) {
  glFrontFace(GL_CW);  // as seen from outside, since z grows away from the eye
  program_.Use();
  program_.Set("corners", 0);
  program_.Set("objects", 1);
  program_.Set("shadows", kShadowUnit);
}

void Surfaces::Begin(const Weather& weather, const Eye& eye, const ShadowMap* shadows) {
  program_.Use();
  weather.Set(program_);
  program_.Set("toScreen", eye.toScreen);
  program_.Set("eye", eye.place);
  program_.Set("lamps", solids.Lamps());
  program_.Set("seconds", static_cast<float>(Time::Now()));
  program_.Set("plain", Quality::Shared().shaderLevel < kShadersWithGrain ? 1 : 0);
  program_.Set("shadowReach", Vec4(0));
  if (shadows) shadows->Set(program_, kShadowUnit);
}
