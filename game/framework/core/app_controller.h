// The application: its model, and frequently used objects of the current scene.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/app_model.h"
#include "game/framework/core/singletons.h"

class Camera;
class FullscreenFX;
class SceneController;
class SetCanvasBounds;
class Texture;
class kv_GameManager;
class kv_MiniMap;

class AppController : public DontDestroyMonoSingleton<AppController> {
 public:
  Event<> OnMainCameraChange;

  AppModel* Model() const { return _model.get(); }  // null while the model is being created
  Camera* MainCamera() const;                       // the player's camera if none is set
  void SetMainCamera(Camera* camera);
  Camera* PlayerCamera() const;
  void SetPlayerCamera(Camera* camera);             // set while the player's view is enabled, null otherwise
  void MainCameraChange(Camera* camera = nullptr);  // null: uses the engine's main camera

  // Set by the scene's objects as they are created.
  SceneController* CurSceneController() const;
  void SetCurSceneController(SceneController* controller);
  kv_GameManager* GameManager();  // searches the scene's roots if none is set
  void SetGameManager(kv_GameManager* manager);
  kv_MiniMap* MiniMap() const;
  void SetMiniMap(kv_MiniMap* miniMap);
  ::FullscreenFX* FullscreenFX();

  void AddMorkins(SceneObject& morkin);
  std::uint8_t GetCountMorkinsInZone(Vec3 position, float zone) const;  // zone: the squared radius

  void AddSetCanvasBounds(SetCanvasBounds& bounds);
  void ResetCanvasBounds();

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void ApplyFarClip();

  std::unique_ptr<AppModel> _model;
  Ref<Camera> _mainCamera, _playerCamera;
  Ref<kv_GameManager> _gameManager;
  Ref<SceneController> _sceneController;
  Ref<kv_MiniMap> _miniMap;
  Ref<::FullscreenFX> _fullscreenFX;
  std::shared_ptr<Texture> textureFx, textureBloodFx;
  std::vector<Ref<SceneObject>> MorkinsList;
  std::vector<Ref<SetCanvasBounds>> CanvasBoundsList;
};
