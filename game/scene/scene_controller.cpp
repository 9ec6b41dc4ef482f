/*
 * Makes a scene's controller known to the quality and app controllers on creation, so that
 * QualityController can pass settings on to the scene.
 */
#include "game/scene/scene_controller.h"

#include "game/framework/core/app_controller.h"
#include "game/scene/quality_controller.h"

void SceneController::WhenCreated() {
  // Done before WhenStarted; a later scene's controller takes the earlier one's place.
  QualityController::Instance()->SetCurSceneController(this);
  AppController::Instance()->SetCurSceneController(this);
}

void SceneController::SetSceneQualitySettings() {}
void SceneController::PostFxEnable() {}
void SceneController::PostFxDisable() {}
void SceneController::ForcedPostFxEnable(int) {}
void SceneController::SceneGameObjects(int) {}
void SceneController::CameraUpdate() {}
void SceneController::RegistParticleManager(ParticleManager&) {}
void SceneController::RegistCustomParticleCulling(CustomParticleCulling&) {}
