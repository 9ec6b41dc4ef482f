// The graphics settings for one class of devices.
#pragma once

#include "engine/base/json.h"

enum class ShadersQualityLOD {
  LOD100 = 100,
  LOD150 = 150,
  LOD180 = 180,
  LOD200 = 200,
  LOD250 = 250,
  LOD300 = 300,
  LOD350 = 350,
  LODMAX = 1000
};
enum class TargetFrameRate { FPS30 = 30, FPS60 = 60 };

struct QualityTemplate {
  Vec2 OverrideScreenResolution{0};  // pixels; (0, 0) keeps the device's own
  TargetFrameRate TargetFrameRateMenu = TargetFrameRate::FPS30;
  TargetFrameRate TargetFrameRateBattle = TargetFrameRate::FPS30;
  std::uint8_t PixelLightCount = 0;
  std::uint8_t ShadowStaticObjects = 0;  // not 0: enables the scene's invisible shadow casters
  std::uint8_t ShadowDistance = 0;       // metres; 0: no shadows
  int ShadowRes = 0;                     // from 0, low, to 3, very high
  int AnisotropicFilter = 0;             // 0 off, 1 on, 2 forced
  std::uint8_t TextureLimit = 1;
  std::uint8_t PostFXLimit = 0;       // 1 low, 2 medium, 3 high, else none
  std::uint8_t ParticleVFXLimit = 0;  // in quarters of all particles
  std::uint8_t FlockLimit = 0;        // in quarters of the scene's birds
  std::uint8_t ReflectionProbesRealtime = 0;
  std::uint8_t DecalSupport = 0;  // not 0: blood marks and bullet holes
  ShadersQualityLOD ShadersQuality = ShadersQualityLOD::LOD150;
  std::uint8_t LightPassSupport = 0;  // 1: the player's own muzzle flash gives light
  float LodBias = 0;                  // added to 1.5
  std::uint8_t CharacterLod = 0;
  std::uint8_t PlantsLimit = 0;  // details: 0 none, 1 low, 2 also normal, 3 also medium
  FIELDS(QualityTemplate, OverrideScreenResolution, TargetFrameRateMenu, TargetFrameRateBattle,
         PixelLightCount, ShadowStaticObjects, ShadowDistance, ShadowRes, AnisotropicFilter, TextureLimit,
         PostFXLimit, ParticleVFXLimit, FlockLimit, ReflectionProbesRealtime, DecalSupport, ShadersQuality,
         LightPassSupport, LodBias, CharacterLod, PlantsLimit)
};
