/*
 * Sets up one shader program for drawing solids. The constructor gives each sampler a fixed
 * texture unit, and Begin() binds the shared pictures to theirs before it sets the values for the
 * current view, weather and light. Drawing has to come after Begin().
 */
#include "engine/window/surfaces.h"

#include "engine/time/time.h"
#include "engine/window/solid_shaders.h"

namespace {

// The two pictures take units 3 and 4, so a third would collide with kGridUnit.
constexpr int kShadowUnit = 2, kFirstPicture = 3, kGridUnit = 5;
constexpr std::array kPictures{std::pair("_NoiseTex", "noiseTex"), std::pair("_DecalTex", "decalTex")};
constexpr int kShadersWithGrain = 200;

}

Surfaces::Surfaces()
    : program_(solid_shaders::kVertex, std::string(solid_shaders::kAir) + solid_shaders::kSurface) {
  glFrontFace(GL_CW);  // as seen from outside, since z grows away from the eye
  program_.Use();
  program_.Set("corners", 0);
  program_.Set("objects", 1);
  program_.Set("shadows", kShadowUnit);
  program_.Set("lampLight", kGridUnit);
  program_.Set("skyLight", kGridUnit + 1);
  for (std::size_t i = 0; i < pictures_.size(); ++i)
    program_.Set(kPictures[i].second, kFirstPicture + static_cast<int>(i));
}

// Those that the game gives to all shaders; black until it has.
void Surfaces::UsePictures() {
  for (std::size_t i = 0; i < pictures_.size(); ++i) {
    SharedPicture& picture = pictures_[i];
    const auto* now = Quality::Shared().globals.Textures().Find(kPictures[i].first);
    const auto source = now ? *now : nullptr;
    // Compares the texture objects, so new pixels in the same object aren't uploaded. The first
    // test is for the start: both sources are null then, and the black pixel would never be made.
    if (!picture.texture || source != picture.source) {
      constexpr std::uint32_t kBlack = 0;
      picture.source = source;
      picture.texture = source
                            ? GpuTexture(source->Width(), source->Height(), GL_RGBA8, source->Pixels().data())
                            : GpuTexture(1, 1, GL_RGBA8, &kBlack);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_REPEAT);
      glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_REPEAT);
    }
    picture.texture.Use(kFirstPicture + static_cast<int>(i));
  }
}

void Surfaces::Begin(const Weather& weather, const Eye& eye, const ShadowMap* shadows,
                     const LightGrid* lamps) {
  UsePictures();
  program_.Use();
  weather.Set(program_);
  program_.Set("toScreen", eye.toScreen);
  program_.Set("eye", eye.place);
  program_.Set("lamps", solids.Lamps());
  program_.Set("seconds", static_cast<float>(Time::Now()));
  program_.Set("plain", Quality::Shared().shaderLevel < kShadersWithGrain ? 1 : 0);
  // Uniforms keep their values between calls. The zeros have to come before the optional Set()
  // calls, so that a missing shadow map or grid doesn't leave old values behind.
  program_.Set("shadowReach", Vec4(0));
  if (shadows) shadows->Set(program_, kShadowUnit);
  program_.Set("gridSize", Vec3(0));
  program_.Set("shadeSize", Vec3(0));
  if (lamps) lamps->Set(program_, kGridUnit);
}
