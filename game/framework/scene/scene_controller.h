// Applies the quality template of the device to its scene. Each scene has one.
#pragma once

#include "engine/scene/component.h"

class Camera;
class CustomParticleCulling;
class FlockRoamingArea;
class MeshRenderer;
class ParticleManager;

enum class SceneType { GAME, MENU };

class SceneController : public Component {
 public:
  struct PostFxController {
    Ref<SceneObject> CameraLow, CameraMedium, CameraHi;  // each a set of effects; may be null
  };
  struct ShadowElement {
    bool DoNotCheck = false;  // receives shadows at any distance
    std::vector<Ref<MeshRenderer>> ElementMeshRenderer;
  };
  struct ShadowController {
    std::vector<ShadowElement> MeshSupportShadow;
    std::vector<Ref<MeshRenderer>> FarMesh;  // meshes that only receive shadows near the camera
  };
  struct BirdFlocksController {
    Ref<FlockRoamingArea> BirdController;
    std::uint8_t BirdCountMax = 0;  // number of birds at full quality
  };
  struct SceneGameObjectController {
    float GlobalFarClip = 0;  // metres, for layers 0, 1, 9 and 23; 0: the camera's own limit
    std::vector<Ref<SceneObject>> DetailLevelLow, DetailLevelNormal, DetailLevelMedium;
    std::vector<Ref<SceneObject>> GameMode_GV;  // only active in the monster mode
  };

  // Set by the scene.
  ::SceneType SceneType = ::SceneType::GAME;  // shadows and lights are only set up in a GAME scene
  PostFxController ToolsPostFxController;
  ShadowController ToolsShadowController;
  BirdFlocksController ToolsBirdFlocksController;
  SceneGameObjectController ToolsSceneGameObjectsController;

  void SetSceneQualitySettings();  // applies the current quality template
  void PostFxEnable();             // if the player has enabled effects
  void PostFxDisable();
  void ForcedPostFxEnable(int indexDevice);  // 1 low, 2 medium, 3 high
  void SceneGameObjects(int index);          // details: 0 low, 1 also normal, 2 also medium
  void CameraUpdate();                       // called when the player's camera changes
  static Camera* View();  // the player's camera; after their death, the one that shows the match

  // These register themselves when they start.
  void RegistParticleManager(ParticleManager& manager);
  void RegistCustomParticleCulling(CustomParticleCulling& culling);

 protected:
  void WhenCreated() override;
  void WhenStarted() override { SetSceneQualitySettings(); }
  void AfterFrame() override;

 private:
  void ArrangeShadows();
  void ShowForMode();
  void ShadowStep();
  void ParticleStep();
  void ShowDetails(int sets);

  std::vector<Ref<MeshRenderer>> _shadowMeshRenderer;  // the invisible shadow casters
  std::vector<Ref<ParticleManager>> particleManagers;
  std::vector<Ref<CustomParticleCulling>> customParticleCulling;
  Ref<Camera> _camera;  // the last View()
  float shdowDistance = 0, timer = 0;
  int Queue = 0;  // the next of the three steps of AfterFrame
  bool closeParticleUpdate = false;
};
