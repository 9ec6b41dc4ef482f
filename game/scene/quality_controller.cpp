/*
 * Turns the quality template in force into settings and holds the player's choices. The frame rate
 * depends on whether AppController has a player camera, which RegistrationPlayerCamera sets and
 * clears. Settings of the scene go through the SceneController that registered last.
 */
#include "game/scene/quality_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "game/framework/core/app_controller.h"
#include "game/scene/scene_controller.h"

// Until the templates of the devices are there, all of them may show everything.
QualityTemplate QualityController::Generous() {
  QualityTemplate all;
  all.TargetFrameRateMenu = all.TargetFrameRateBattle = TargetFrameRate::FPS60;
  all.DecalSupport = all.LightPassSupport = 1;
  // Four quarters make a share of 1, all particles; ParticleVFXLimit() does that sum.
  all.ParticleVFXLimit = 4;
  return all;
}

float QualityController::ParticleVFXLimit() const {
  constexpr float kQuarter = 0.25f;
  return static_cast<float>(_curDevicePerforms.ParticleVFXLimit) * kQuarter;
}

void QualityController::SetDeviceQualitySettings(std::uint8_t choice) {
  deviceQualitySettings = choice;
}

void QualityController::SetUseGlobalBlood(bool use) {
  useGlobalBlood = use;
}

void QualityController::SetUseGlobalPostFx(bool use) {
  useGlobalPostFx = use;
}

int QualityController::GetFrameRate() const {
  const bool isInMatch = AppController::IsAlive() && AppController::Instance()->PlayerCamera();
  return static_cast<int>(isInMatch ? _curDevicePerforms.TargetFrameRateBattle
                                    : _curDevicePerforms.TargetFrameRateMenu);
}

void QualityController::SetFrameRate() {
  // Worked out at the call: when a player camera comes or goes, the rate follows at the next call.
  Quality::Shared().frameRate = GetFrameRate();
}

void QualityController::SetGlobalQualitySettings() {}

void QualityController::SetLocalQualitySettings() {
  if (curSceneController) curSceneController->SetSceneQualitySettings();
}

void QualityController::SetShaderQuality() {}

void QualityController::SetCurSceneController(SceneController* controller) {
  curSceneController = controller;
}

void RegistrationPlayerCamera::WhenEnabled() {
  AppController::Instance()->SetPlayerCamera(MeinCamera.Get());
}

void RegistrationPlayerCamera::WhenDisabled() {
  // When cameras change, the old one must go off before the new one comes on, since this clears
  // the entry whoever set it.
  if (AppController::IsAlive()) AppController::Instance()->SetPlayerCamera(nullptr);
}
