/*
 * Shows or hides effects and character meshes as a sphere enters or leaves the view. WhenEnabled
 * creates the sphere once and passes its OnChanged events to Show, which the subclasses define.
 * SetCamera ties the sphere to the current view: WhenStarted calls it first, and the scene
 * controller repeats it for registered particle cullings when the camera changes.
 */
#include "game/framework/scene/particle_culling.h"

#include "engine/picture/effects.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "game/framework/scene/skinned_mesh_manager.h"

// Does nothing if enabled again: the next SetCamera enables the sphere.
void SphereCulling::WhenEnabled() {
  if (m_CullingGroup) return;
  m_CullingGroup = std::make_unique<CullingSphere>();
  m_CullingGroup->centre = Centre();
  m_CullingGroup->radius = cullingRadius;
  m_CullingGroup->OnChanged.Add(this, &SphereCulling::ShowIfSeen);
  Show(m_CullingGroup->IsSeen());
}

void SphereCulling::SetCamera() {
  if (!m_CullingGroup) return;
  Camera* camera = SceneController::View();
  m_CullingGroup->camera = camera;
  m_CullingGroup->enabled = camera != nullptr;
  Show(camera && m_CullingGroup->IsSeen());
}

void CustomParticleCulling::WhenEnabled() {
  if (m_ParticleRenderers.empty() && target) {
    for (ParticleRenderer* renderer : target->Owner().GetAllBelow<ParticleRenderer>(true))
      m_ParticleRenderers.push_back(renderer);
  }
  // The renderers are gathered before this call, because it ends in Show, which goes through them.
  SphereCulling::WhenEnabled();
}

void CustomParticleCulling::WhenStarted() {
  SetCamera();
  if (SceneController* scene = AppController::Instance()->CurSceneController())
    scene->RegistCustomParticleCulling(*this);
}

void CustomParticleCulling::WhenDisabled() {
  if (m_CullingGroup) m_CullingGroup->enabled = false;
  // An effect that was paused out of sight would otherwise stay paused while the culling is
  // disabled.
  Show(true);
}

Vec3 CustomParticleCulling::Centre() const {
  const SceneObject& object = Owner();
  // x and y shift the centre along the world's axes, z along the object's own direction: (1, 2, 3)
  // on an object at the origin that faces +x gives (4, 2, 0).
  return object.Position() + Vec3(offsetCenter.x, offsetCenter.y, 0) + object.Forward() * offsetCenter.z;
}

void CustomParticleCulling::Show(bool visible) {
  if (!target) return;
  visible ? target->Play() : target->Pause();
  for (const Ref<ParticleRenderer>& renderer : m_ParticleRenderers) {
    if (renderer) renderer->SetEnabled(visible);
  }
}

Vec3 CustomCulling::Centre() const {
  return Owner().Position() + offsetCenter;
}

void CustomCulling::Show(bool visible) {
  if (SkinnedMeshManager) SkinnedMeshManager->inSight = visible;
}
