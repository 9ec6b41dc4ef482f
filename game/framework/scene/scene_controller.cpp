/*
 * Prepares a scene for the current quality template and keeps its shadows and particles in step
 * with the camera. WhenCreated registers with the quality and app controllers and collects the
 * meshes and particle managers, then WhenStarted applies the template to them. After that,
 * AfterFrame takes turns between updating shadows and particles, and passes a changed camera on to
 * the particle cullings. Particle managers and cullings add themselves to the lists when they
 * start.
 */
#include "game/framework/scene/scene_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/picture/quality.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/scene/helpers/flock_roaming_area.h"
#include "game/framework/scene/particle_culling.h"
#include "game/framework/scene/particle_manager.h"
#include "game/framework/scene/quality_controller.h"

namespace {

constexpr float kDetailFade = 0.333f;  // seconds
constexpr float kStepTime = 0.033f;    // seconds from one step of the queue to the next
constexpr float kShadowsFrom = 1.25f, kNoShadowsFrom = 1.5f;  // factors of the shadow distance
constexpr float kQuarter = 0.25f;

template <class T>
void EachInScene(const std::function<void(T&)>& use) {
  for (const SceneObject* root : SceneRoots()) {
    for (T* one : root->GetAllBelow<T>(true)) use(*one);
  }
}

void SetActive(const std::vector<Ref<SceneObject>>& objects, bool active) {
  for (const Ref<SceneObject>& object : objects) {
    if (object) object->SetActive(active);
  }
}

const QualityTemplate& Wanted() {
  return QualityController::Instance()->GetDevicePerforms();
}

}

void SceneController::WhenCreated() {
  Quality::Shared().detailFadeTime = kDetailFade;
  // This also sets the frame rate by SceneType, which must therefore have its final value by now.
  QualityController::Instance()->SetCurSceneController(this);
  AppController::Instance()->SetCurSceneController(this);
  if (SceneType == ::SceneType::GAME) {
    ArrangeShadows();
    EachInScene<Light>([](Light& light) {
      if (light.kind != Light::Kind::Sun) light.inLightMap = true;
    });
    EachInScene<ParticleManager>([this](ParticleManager& manager) { particleManagers.push_back(&manager); });
  }
  ShowForMode();
}

// Only the invisible casters cast shadows, and only selected meshes receive them.
void SceneController::ArrangeShadows() {
  EachInScene<MeshRenderer>([this](MeshRenderer& renderer) {
    renderer.receivesShadows = false;
    if (renderer.castsShadows == Renderer::Shadows::Only) {
      // Kept in a list, because SetSceneQualitySettings switches these casters on or off with the
      // quality.
      _shadowMeshRenderer.push_back(&renderer);
    } else {
      renderer.castsShadows = Renderer::Shadows::Off;
    }
  });
  // Must follow the loop above, which clears receivesShadows on all meshes. Meshes in FarMesh stay
  // without shadows until ShadowStep finds them near enough.
  for (const ShadowElement& element : ToolsShadowController.MeshSupportShadow) {
    for (const Ref<MeshRenderer>& renderer : element.ElementMeshRenderer) {
      if (!renderer) continue;
      if (element.DoNotCheck) {
        renderer->receivesShadows = true;
      } else {
        ToolsShadowController.FarMesh.push_back(renderer);
      }
    }
  }
}

void SceneController::ShowForMode() {
  if (!IsMonsterMatch()) SetActive(ToolsSceneGameObjectsController.GameMode_GV, false);
}

void SceneController::SetSceneQualitySettings() {
  const QualityTemplate& wanted = Wanted();
  // Both are needed: a template with shaders of level 200 leaves the casters off even if it asks
  // for them.
  const bool casts = wanted.ShadowStaticObjects != 0 && wanted.ShadersQuality >= ShadersQualityLOD::LOD250;
  for (const Ref<MeshRenderer>& renderer : _shadowMeshRenderer) {
    if (renderer) renderer->SetEnabled(casts);
  }
  // Taken from the engine and not from the template, because it is 0 there if shadows are off for
  // this device. The global settings must be applied first.
  shdowDistance = Quality::Shared().shadowDistance;

  const BirdFlocksController& birds = ToolsBirdFlocksController;
  if (birds.BirdController) {
    const float share = static_cast<float>(wanted.FlockLimit) * kQuarter;
    const auto count = static_cast<unsigned>(static_cast<float>(birds.BirdCountMax) * share);
    // With a BirdCountMax of 50, a FlockLimit of 2 gives 50 * 0.5 = 25 birds. A limit of 0 still
    // leaves one.
    birds.BirdController->SetChildAmount(std::max(count, 1u));
  }
  ShowDetails(wanted.PlantsLimit);
  PostFxEnable();
}

void SceneController::SceneGameObjects(int index) {
  ShowDetails(index + 1);
}

void SceneController::ShowDetails(int sets) {
  const SceneGameObjectController& objects = ToolsSceneGameObjectsController;
  // Each set is switched on or off explicitly, so a lower quality also removes details that were
  // shown before. 2 shows the low and normal sets and hides the medium one.
  SetActive(objects.DetailLevelLow, sets >= 1);
  SetActive(objects.DetailLevelNormal, sets >= 2);
  SetActive(objects.DetailLevelMedium, sets >= 3);
}

void SceneController::PostFxEnable() {
  // Calling this while the player has effects turned off disables them, so it is also right for
  // refreshing the scene.
  if (QualityController::Instance()->UseGlobalPostFx()) {
    ForcedPostFxEnable(Wanted().PostFXLimit);
  } else {
    PostFxDisable();
  }
}

void SceneController::PostFxDisable() {
  ForcedPostFxEnable(0);
}

void SceneController::ForcedPostFxEnable(int indexDevice) {
  const PostFxController& sets = ToolsPostFxController;
  const std::array all{sets.CameraLow, sets.CameraMedium, sets.CameraHi};
  // All sets go off first, so that at most the chosen one is active. An index outside 1 to 3, such
  // as the 0 from PostFxDisable, leaves them all off.
  for (const Ref<SceneObject>& set : all) {
    if (set) set->SetActive(false);
  }
  if (indexDevice < 1 || indexDevice > std::ssize(all)) return;
  if (const Ref<SceneObject>& chosen = all[static_cast<std::size_t>(indexDevice - 1)])
    chosen->SetActive(true);
}

// Runs a different step each time, to spread the cost over several frames.
void SceneController::AfterFrame() {
  if (timer > 0) {
    timer -= Time::FrameTime();
    return;
  }
  timer = kStepTime;
  // Checked before the steps, so that they already work with the new camera.
  if (const Ref<Camera> camera = View(); camera != _camera) {
    _camera = camera;
    CameraUpdate();
  }
  if (Queue == 0 && !ToolsShadowController.FarMesh.empty() && Wanted().ShadowDistance != 0) ShadowStep();
  if (Queue == 1 && !particleManagers.empty()) ParticleStep();
  // Moves on even if a step had nothing to do. Of the three turns the last is idle, so each step
  // comes round after about a tenth of a second at the earliest.
  Queue = (Queue + 1) % 3;
}

void SceneController::ShadowStep() {
  const bool everywhere = Quality::Shared().shadowsEverywhere;
  for (const Ref<MeshRenderer>& renderer : ToolsShadowController.FarMesh) {
    if (!renderer) continue;
    const float away =
        _camera ? Distance(renderer->Owner().Position(), _camera->Owner().Position()) : 2 * shdowDistance;
    // The gap between the two limits keeps shadows from flickering at the edge. With a shadow
    // distance of 40, a mesh gains them below 50 metres, loses them from 60, and keeps its state
    // in between.
    if (everywhere || away < kShadowsFrom * shdowDistance) {
      renderer->receivesShadows = true;
    } else if (away >= kNoShadowsFrom * shdowDistance) {
      renderer->receivesShadows = false;
    }
  }
}

// Without a camera, or if the quality template allows no particles, disables them all. Does so only once.
void SceneController::ParticleStep() {
  const float share = QualityController::Instance()->ParticleVFXLimit();
  const bool shown = _camera && share > 0;
  const Vec3 position = shown ? _camera->Owner().Position() : Vec3(0);
  if (!shown && closeParticleUpdate) return;
  // Remembers that the managers have been told to disable their effects. The next update with
  // another position clears it.
  closeParticleUpdate = position == Vec3(0);
  for (const Ref<ParticleManager>& manager : particleManagers) {
    if (!manager) continue;
    // Set before the update, which multiplies the counts by it.
    manager->dividerCount = share;
    manager->ParticleManagerUpdate(position);
  }
}

Camera* SceneController::View() {
  Camera* own = AppController::Instance()->PlayerCamera();
  return own ? own : Camera::Main();
}

void SceneController::CameraUpdate() {
  for (const Ref<CustomParticleCulling>& culling : customParticleCulling) {
    if (culling) culling->SetCamera();
  }
}

void SceneController::RegistParticleManager(ParticleManager& manager) {
  // In a MENU scene, managers only get into the list this way.
  particleManagers.push_back(&manager);
}
void SceneController::RegistCustomParticleCulling(CustomParticleCulling& culling) {
  // CameraUpdate only runs when the camera changes, so a culling that registers later must call
  // SetCamera itself, as its WhenStarted does.
  customParticleCulling.push_back(&culling);
}
