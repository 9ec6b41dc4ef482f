// Turns fair weather into a storm during the match, at the same time for all players.
#pragma once

#include "engine/base/curve.h"
#include "game/match/rules/photon_helper.h"

class Light;
class Material;
class ParticleRenderer;
class Particles;
class Renderer;
class Template;

class WeatherController : public kv_PhotonHelper {
 public:
  // Set by the scene: the values at the height of the storm. Fair weather has the scene's initial values.
  int maxCountParticle = 500;  // drops in the air
  bool splashes = true;        // wet ground: steps splash in strong rain
  Curve CountParticleControlLine;
  std::shared_ptr<Template> rainTemplate;
  Color targetColorFog, targetColorSky, targetColorSun, targetAmbientSkyColor, targetFixShadowColor;
  float targetDensityFog = 0, targetIntensitySun = 1.1f;
  Ref<Renderer> Sky;
  Ref<Light> DirectionLight;

  void Sync();  // sends the storm's progress to all players; the master also calls this for each new player
  // `timer` is the seconds until the storm begins. The others are the progress of sky, sun and rain, from 0
  // to 1. This doesn't affect other players.
  void SetData(float timer, float sky, float sun, float rain);
  void StartNowEvent();  // starts the storm, but not for other players

  bool SplashesAt(Vec3 ground) const;  // false below roofs

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  void EachFrame() override;
  void AfterFrame() override;
  void ListCalls(CallList& calls) override;

 private:
  void SyncWeather(float timer, float sky, float sun, float rain) { SetData(timer, sky, sun, rain); }
  void RememberFairWeather();
  void RollStart();
  void Advance(float seconds);
  void ShowSky();
  void ShowSun();
  void ShowRain();
  void FollowCamera();
  void UpdateDrops();

  float timerStart = 0;                        // seconds until the storm begins
  float lerp4 = 0, lerpSun = 0, lerpRain = 0;  // progress of sky, sun and rain, 0 to 1
  bool sunStart = false, rainStart = false;

  // Values for fair weather, and the sky's own material.
  Color curColorFog, curColorSky, curColorSun;
  float curDensityFog = 0, curIntensitySun = 0;
  std::shared_ptr<Material> sky_;

  Ref<SceneObject> _rainTransform;
  Ref<Particles> particleSystem;
  Ref<ParticleRenderer> particleRender;
  int curCount = 0, oldCount = 0;  // drops
  float timer = 0;                 // seconds until their number is updated
};
