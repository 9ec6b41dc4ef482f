// Turns fair weather into a storm during the match, on all players' screens alike.
#pragma once

#include "engine/base/curve.h"
#include "game/match/photon_helper.h"

class Camera;
class Light;
class Material;
class ParticleRenderer;
class Particles;
class Renderer;
class Template;

class WeatherController : public kv_PhotonHelper {
 public:
  // Set by the scene: the storm at its height. Fair weather is what the scene starts with.
  int maxCountParticle = 500;  // drops in the air
  bool splashes = true;        // the ground gets wet, and is heard below everybody's steps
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

  bool SplashesAt(Vec3 ground) const;  // not below roofs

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
  float lerp4 = 0, lerpSun = 0, lerpRain = 0;  // how far sky, sun and rain are, 0 to 1
  bool sunStart = false, rainStart = false;

  // Fair weather, and the sky's own material.
  Color curColorFog, curColorSky, curColorSun;
  float curDensityFog = 0, curIntensitySun = 0;
  std::shared_ptr<Material> sky_;

  Ref<SceneObject> _rainTransform;
  Ref<Particles> particleSystem;
  Ref<ParticleRenderer> particleRender;
  Ref<Camera> _camera;
  int curCount = 0, oldCount = 0;  // drops
  float timer = 0;                 // seconds until they are counted again
};
