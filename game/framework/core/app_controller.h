// The application: its model, and frequently used objects of the current scene.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/app_model.h"
#include "game/framework/core/singletons.h"

class Camera;
class SceneController;
class SetCanvasBounds;
class Texture;

class AppController : public DontDestroyMonoSingleton<AppController> {
 public:
  Event<> OnMainCameraChange;

  AppModel* Model() const { return _model.get(); }  // null while the model is being created
  Camera* MainCamera() const;                       // the player's camera if none is set
  void SetMainCamera(Camera* camera);
  Camera* PlayerCamera() const;
  void SetPlayerCamera(Camera* camera);             // set while the player's view is enabled, null otherwise
  void MainCameraChange(Camera* camera = nullptr);  // null: uses the engine's main camera

  SceneController* CurSceneController() const;
  void SetCurSceneController(SceneController* controller);  // set as the scene is created

  void AddSetCanvasBounds(SetCanvasBounds& bounds);
  void ResetCanvasBounds();

 protected:
  void OnCreate() override;
  void WhenStarted() override;

 private:
  void ApplyFarClip();

  std::unique_ptr<AppModel> _model;
  Ref<Camera> _mainCamera, _playerCamera;
  Ref<SceneController> _sceneController;
  std::shared_ptr<Texture> textureFx, textureBloodFx;
  std::vector<Ref<SetCanvasBounds>> CanvasBoundsList;
};
