// Draws its scene as the device's quality template allows. One in each scene.
#pragma once

#include "engine/scene/component.h"

class Camera;
class CustomParticleCulling;
class FlockRoamingArea;
class MeshRenderer;
class ParticleManager;
class kv_GameManager;

enum class SceneType { GAME, MENU };

class SceneController : public Component {
 public:
  struct PostFxController {
    Ref<SceneObject> CameraLow, CameraMedium, CameraHi;  // each a set of effects; may be none
  };
  struct ShadowElement {
    bool DoNotCheck = false;  // takes shadows at any distance
    std::vector<Ref<MeshRenderer>> ElementMeshRenderer;
  };
  struct ShadowController {
    std::vector<ShadowElement> MeshSupportShadow;
    std::vector<Ref<MeshRenderer>> FarMesh;  // those that take shadows only nearby
  };
  struct BirdFlocksController {
    Ref<FlockRoamingArea> BirdController;
    std::uint8_t BirdCountMax = 0;  // at full quality
  };
  struct SceneGameObjectController {
    float GlobalFarClip = 0;  // metres, for the pictures of layers 0, 1, 9 and 23; 0: each camera's own
    std::vector<Ref<SceneObject>> DetailLevelLow, DetailLevelNormal, DetailLevelMedium;
    std::vector<Ref<SceneObject>> GameMode_GV;  // there for the monster mode only
  };

  // Set by the scene.
  ::SceneType SceneType = ::SceneType::GAME;  // only a game's scene has its shadows and lights arranged
  PostFxController ToolsPostFxController;
  ShadowController ToolsShadowController;
  BirdFlocksController ToolsBirdFlocksController;
  SceneGameObjectController ToolsSceneGameObjectsController;

  void SetSceneQualitySettings();  // as the template in force says
  void PostFxEnable();             // if the player wants them
  void PostFxDisable();
  void ForcedPostFxEnable(int indexDevice);  // 1 low, 2 medium, 3 high
  void SceneGameObjects(int index);          // details: 0 low, 1 with normal, 2 with medium
  void CameraUpdate();                       // tells the particle culling of another camera

  // Each calls it when it starts.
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

  std::vector<Ref<MeshRenderer>> _shadowMeshRenderer;  // the invisible casters
  std::vector<Ref<ParticleManager>> particleManagers;
  std::vector<Ref<CustomParticleCulling>> customParticleCulling;
  Ref<Camera> _camera;  // kept until its object ends
  float shdowDistance = 0, timer = 0;
  int Queue = 0;  // which of the three steps comes next
  bool closeParticleUpdate = false;
};
