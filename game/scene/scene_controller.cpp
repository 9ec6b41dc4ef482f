#include "game/scene/scene_controller.h"

#include "game/framework/core/app_controller.h"

void SceneController::WhenCreated() {
  AppController::Instance()->SetCurSceneController(this);
}
