/*
 * Gives access to the settings model and to the current scene's cameras and controller. The model
 * is built on creation, and applied on start, when the main camera is also chosen and two textures
 * are handed to the shaders. The far clip needs both the scene controller and the player's camera,
 * and is applied when the camera is set, so the controller has to be set first.
 */
#include "game/framework/core/app_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "game/framework/core/set_canvas_bounds.h"
#include "game/framework/scene/scene_controller.h"

namespace {

constexpr std::array<std::size_t, 4> kSceneClippedLayers{0, 1, 9, 23};
constexpr std::size_t kNearPictures = 29;
constexpr float kNearPicturesDistance = 50;

std::shared_ptr<Texture> ShareTexture(const char* path, const char* shaderName) {
  auto texture = Resources::Load<Texture>(path);
  Quality::Shared().globals.SetTexture(shaderName, texture);
  return texture;
}

}

void AppController::OnCreate() {
  _model = std::make_unique<AppModel>();
}

void AppController::WhenStarted() {
  _model->Apply();
  MainCameraChange();
  textureFx = ShareTexture("Textures/fx", "_NoiseTex");
  textureBloodFx = ShareTexture("Textures/bloodDecal", "_DecalTex");
}

Camera* AppController::MainCamera() const {
  return _mainCamera ? _mainCamera.Get() : _playerCamera.Get();
}
void AppController::SetMainCamera(Camera* camera) {
  _mainCamera = camera;
}
Camera* AppController::PlayerCamera() const {
  return _playerCamera.Get();
}

void AppController::MainCameraChange(Camera* camera) {
  // Unlike SetMainCamera, this raises the event, even if the camera stays the same.
  _mainCamera = camera ? camera : Camera::Main();
  OnMainCameraChange.Raise();
}

void AppController::SetPlayerCamera(Camera* camera) {
  _playerCamera = camera;
  // Without a scene controller the camera is only stored. A null camera still reaches
  // CameraUpdate, since ApplyFarClip just returns.
  if (!_sceneController) return;
  ApplyFarClip();
  _sceneController->CameraUpdate();
}

void AppController::ApplyFarClip() {
  const float farClip = _sceneController->ToolsSceneGameObjectsController.GlobalFarClip;
  // A distance of 0 or less leaves the camera's present cull distances untouched.
  if (!_playerCamera || farClip <= 0) return;
  _playerCamera->cullDistances = {};  // the other layers are visible up to the camera's far plane
  for (const std::size_t layer : kSceneClippedLayers) _playerCamera->cullDistances[layer] = farClip;
  // Independent of the scene's distance: with a farClip of 300, layers 0, 1, 9 and 23 get 300, but
  // this one gets 50.
  _playerCamera->cullDistances[kNearPictures] = kNearPicturesDistance;
}

SceneController* AppController::CurSceneController() const {
  return _sceneController.Get();
}
void AppController::SetCurSceneController(SceneController* controller) {
  _sceneController = controller;
}

void AppController::AddSetCanvasBounds(SetCanvasBounds& bounds) {
  CanvasBoundsList.push_back(&bounds);
  // Drops the entries of destroyed objects, so that the list doesn't keep growing from scene to
  // scene.
  std::erase(CanvasBoundsList, nullptr);
}

void AppController::ResetCanvasBounds() {
  // Loops over a copy, so the loop stays valid even if a reset adds to the list.
  for (const auto& bounds : std::vector(CanvasBoundsList)) {
    if (bounds) bounds->ResetCanvasScaler();
  }
}
