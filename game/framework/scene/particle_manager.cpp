/*
 * Limits the particles of each group by the distance between the manager's object and the camera.
 * WhenStarted applies the minimum counts and registers with the scene controller, which then sets
 * dividerCount and calls ParticleManagerUpdate. That computes a count for each group, and Apply
 * pauses and hides an effect whose count is 0.
 */
#include "game/framework/scene/particle_manager.h"

#include "engine/picture/effects.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/scene_controller.h"

void ParticleManager::WhenStarted() {
  for (ParticleGroup& group : ParticlesGroup) {
    group.curCount = group.minCountParticle;
    // No starting count equals -1, so the first Apply writes the limit.
    group.oldCount = -1;
    if (group.particleSystem) group.particleRender = group.particleSystem->Get<ParticleRenderer>();
    Apply(group);
  }
  if (SceneController* scene = AppController::Instance()->CurSceneController())
    scene->RegistParticleManager(*this);
}

void ParticleManager::ParticleManagerUpdate(Vec3 camera) {
  const bool off = camera == Vec3(0);
  const float beyond =
      std::max(0.0f, Distance(Owner().Position(), camera) - static_cast<float>(minDistanceParticle));
  for (ParticleGroup& group : ParticlesGroup) {
    group.curCount = off ? 0 : CountAt(group, beyond);
    Apply(group);
  }
}

int ParticleManager::CountAt(const ParticleGroup& group, float distance) const {
  // With 10 to 200 particles over 10 metres and a dividerCount of 0.5, a distance of 5 gives a
  // share of 0.5 and Lerp(5, 100, 0.5) = 52.5, cut to 52. A reach of 0 gives the minimum.
  const auto reach = static_cast<float>(group.maxDistanceParticle);
  const float share = reach > 0 ? Clamp01((reach - distance) / reach) : 0;
  return static_cast<int>(Lerp(static_cast<float>(group.minCountParticle) * dividerCount,
                               static_cast<float>(group.maxCountParticle) * dividerCount, share));
}

void ParticleManager::Apply(ParticleGroup& group) {
  if (!group.particleSystem) return;
  if (!group.renderDisable && group.curCount != group.oldCount)
    group.particleSystem->maximum = group.oldCount = group.curCount;
  const bool off = group.curCount == 0;
  // Without a particleRender only the limit changes: the effect is neither paused nor hidden.
  if (off == group.renderDisable || !group.particleRender) return;
  off ? group.particleSystem->Pause(false) : group.particleSystem->Play(false);
  group.particleRender->SetEnabled(!off);
  group.renderDisable = off;
}
