#include "game/framework/core/app_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "game/framework/screens/set_canvas_bounds.h"
#include "game/framework/services/utility_helper.h"
#include "game/match/game_manager.h"
#include "game/match_ui/mini_map.h"
#include "game/player/fullscreen_fx.h"
#include "game/player/player_damage_manager.h"
#include "game/scene/scene_controller.h"

namespace {

constexpr std::array<std::size_t, 4> kSceneClippedLayers{0, 1, 9, 23};
constexpr std::size_t kNearPictures = 29;
constexpr float kNearPicturesDistance = 50;

// Dead bodies are detached from their fighter, so their root has no damage manager.
bool HasFighter(SceneObject& figure) {
  return figure.Root().Get<kv_PlayerDamageManager>();
}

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
  _mainCamera = camera ? camera : Camera::Main();
  OnMainCameraChange.Raise();
}

void AppController::SetPlayerCamera(Camera* camera) {
  _playerCamera = camera;
  if (!_sceneController) return;
  ApplyFarClip();
  _sceneController->CameraUpdate();
}

void AppController::ApplyFarClip() {
  const float farClip = _sceneController->ToolsSceneGameObjectsController.GlobalFarClip;
  if (!_playerCamera || farClip <= 0) return;
  _playerCamera->cullDistances = {};  // the other layers are visible up to the camera's far plane
  for (const std::size_t layer : kSceneClippedLayers) _playerCamera->cullDistances[layer] = farClip;
  _playerCamera->cullDistances[kNearPictures] = kNearPicturesDistance;
}

SceneController* AppController::CurSceneController() const {
  return _sceneController.Get();
}
void AppController::SetCurSceneController(SceneController* controller) {
  _sceneController = controller;
}

kv_GameManager* AppController::GameManager() {
  if (_gameManager) return _gameManager.Get();
  const auto managers = kv_UtilityHelper::GetRootGameObjects<kv_GameManager>();
  _gameManager = managers.empty() ? nullptr : managers.front();
  return _gameManager.Get();
}
void AppController::SetGameManager(kv_GameManager* manager) {
  _gameManager = manager;
}

kv_MiniMap* AppController::MiniMap() const {
  return _miniMap.Get();
}
void AppController::SetMiniMap(kv_MiniMap* miniMap) {
  _miniMap = miniMap;
}

FullscreenFX* AppController::FullscreenFX() {
  if (!_fullscreenFX) _fullscreenFX = Find<::FullscreenFX>();
  return _fullscreenFX.Get();
}

void AppController::AddMorkins(SceneObject& morkin) {
  MorkinsList.push_back(&morkin);
  std::erase(MorkinsList, nullptr);
}

std::uint8_t AppController::GetCountMorkinsInZone(Vec3 position, float zone) const {
  std::uint8_t count = 0;
  for (const auto& morkin : MorkinsList) {
    if (!morkin || !HasFighter(*morkin)) continue;
    const Vec3 offset = morkin->Position() - position;
    if (glm::dot(offset, offset) < zone) ++count;
  }
  return count;
}

void AppController::AddSetCanvasBounds(SetCanvasBounds& bounds) {
  CanvasBoundsList.push_back(&bounds);
  std::erase(CanvasBoundsList, nullptr);
}

void AppController::ResetCanvasBounds() {
  for (const auto& bounds : std::vector(CanvasBoundsList)) {
    if (bounds) bounds->ResetCanvasScaler();
  }
}
