/*
 * Turns the scene's air settings, sky dome and sun into one set of light values and hands them to
 * shader programs. Now() derives the basic colours first, lets TakeSky() adjust sky and horizon,
 * and adds fog and sun last. Studio() instead returns fixed colours with a lamp that turns with
 * the eye. Set() passes either result on as uniforms.
 */
#include "engine/window/world/weather.h"

#include "engine/picture/air.h"
#include "engine/picture/renderers.h"

namespace {

constexpr float kSkyShare = 0.95f, kGroundShare = 0.55f;  // shares of the ambient light
constexpr Vec3 kZenith{0.3f, 0.52f, 0.95f};               // relative to the colour at the horizon
constexpr Color kClearDay{0.72f, 0.82f, 0.9f};
constexpr float kWetFrom = 0.75f;  // value of `clouds` from which the ground gets wet

}

// The power of 2.2 turns a display colour into an amount of light: 0.5 becomes about 0.22.
// Negative parts are raised to 0 first, since pow has no defined result for them.
Vec3 LightOf(const Color& color) {
  return glm::pow(glm::max(Vec3(color.r, color.g, color.b), Vec3(0)), Vec3(2.2f));
}

Weather Weather::Now() {
  const Air& air = Air::Current();
  Weather weather;
  weather.horizon = LightOf(air.fog ? air.fogColor : kClearDay);
  weather.sky = weather.horizon * kZenith;
  weather.ground = weather.horizon * 0.6f;
  const auto amount = [](const Color& color) { return Vec3(color.r, color.g, color.b); };
  const Vec3 around = amount(air.threeColors ? air.ambientEquator : air.ambientSky);
  weather.ambientSky = around * kSkyShare;
  weather.ambientGround = around * kGroundShare;
  // The outer colours scale the middle one: an equator of 0.5 and a sky of 0.8 give 0.5 * 0.95 *
  // 0.8 = 0.38.
  if (air.threeColors) {
    weather.ambientSky *= amount(air.ambientSky);
    weather.ambientGround *= amount(air.ambientGround);
  }
  if (const Renderer* sky = air.sky.Get()) weather.TakeSky(*sky);
  if (air.fog) weather.fog = LightOf(air.fogColor), weather.fogDensity = air.fogDensity;
  if (const Light* sun = air.sun.Get(); sun && sun->ActiveAndEnabled()) {
    weather.sun = LightOf(sun->color) * sun->intensity;
    weather.sunDirection = -sun->Owner().Forward();
  }
  return weather;
}

// An overcast sky is grey, and everything that isn't under a roof gets wet.
void Weather::TakeSky(const Renderer& dome) {
  const auto material = dome.SharedMaterial();
  if (!material) return;
  clouds = 1 - Clamp01(material->GetFloat("_Lerp_Layer_4"));
  // Clouds of 0.9 give (0.9 - 0.75) / 0.25 = 0.6; up to 0.75 the ground stays dry.
  wet = Clamp01((clouds - kWetFrom) / (1 - kWetFrom));
  const Color color = material->GetColor("_ColorTint");
  const Vec3 tint{color.r, color.g, color.b};
  // Uses the horizon before it is tinted; otherwise the tint would count twice in the overcast
  // part.
  sky = Lerp(sky, horizon * 0.8f, clouds) * tint;
  horizon *= tint;
}

// The lamp is above the viewer's left shoulder.
Weather Weather::Studio(const Eye& eye) {
  Weather weather;
  weather.horizon = Vec3(0.75f, 0.82f, 0.95f);
  weather.sky = Vec3(0.9f);
  weather.ground = Vec3(0.12f, 0.1f, 0.14f);
  weather.ambientSky = Vec3(0.55f, 0.58f, 0.66f);
  weather.ambientGround = Vec3(0.3f, 0.26f, 0.28f);
  weather.sun = Vec3(0.95f, 0.88f, 0.78f);
  weather.sunDirection = Normalize(eye.up * 0.7f - eye.right * 0.55f - eye.forward * 0.6f);
  return weather;
}

void Weather::Set(const GpuProgram& program) const {
  program.Set("skyColor", sky);
  program.Set("horizonColor", horizon);
  program.Set("groundColor", ground);
  program.Set("sunColor", sun);
  program.Set("sunDirection", sunDirection);
  program.Set("ambientSky", ambientSky);
  program.Set("ambientGround", ambientGround);
  program.Set("fog", Vec4(fog, fogDensity));
  program.Set("clouds", clouds);
  program.Set("wet", wet);
}
