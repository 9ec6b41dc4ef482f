// Turns fair weather into a storm during the match, on all players' screens alike.
#pragma once

#include "engine/base/curve.h"
#include "game/player/photon_helper.h"

class Light;
class Renderer;
class Template;

class WeatherController : public kv_PhotonHelper {
 public:
  // Set by the scene: the storm at its height. Fair weather is what the scene starts with.
  int maxCountParticle = 500;  // drops in the air
  Curve CountParticleControlLine;
  std::shared_ptr<Template> rainTemplate;
  Color targetColorFog, targetColorSky, targetColorSun, targetAmbientSkyColor, targetFixShadowColor;
  float targetDensityFog = 0, targetIntensitySun = 1.1f;
  Ref<Renderer> Sky;
  Ref<Light> DirectionLight;

  void Sync();  // tells everybody how far the storm is; the master does it for each newcomer
  // Seconds until the storm begins, and how far sky, sun and rain are, each from 0 to 1; here alone.
  void SetData(float timer, float sky, float sun, float rain);
  void StartNowEvent();  // the storm begins here

 protected:
  void ListCalls(CallList& calls) override;

 private:
  void SyncWeather(float timer, float sky, float sun, float rain) { SetData(timer, sky, sun, rain); }
};
