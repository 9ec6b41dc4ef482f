// Pauses the particle effects and character meshes that the player can't see.
#pragma once

#include "engine/picture/culling.h"

class ParticleRenderer;
class Particles;
class SkinnedMeshManager;

// Checks whether the player sees a sphere around the object.
class SphereCulling : public Component {
 public:
  // Set by the scene.
  float cullingRadius = 10;
  Vec3 offsetCenter{0};

  void SetCamera();  // uses the current SceneController::View(); without one, the sphere counts as invisible

 protected:
  void WhenEnabled() override;
  void WhenDestroyed() override { m_CullingGroup.reset(); }
  virtual Vec3 Centre() const = 0;
  virtual void Show(bool visible) = 0;

  std::unique_ptr<CullingSphere> m_CullingGroup;

 private:
  void ShowIfSeen(bool seen) { Show(seen); }
};

class CustomParticleCulling : public SphereCulling {
 public:
  Ref<Particles> target;

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
  void WhenDisabled() override;
  Vec3 Centre() const override;
  void Show(bool visible) override;

 private:
  std::vector<Ref<ParticleRenderer>> m_ParticleRenderers;
};

// Stops adjusting the skinning of a character that is out of sight. The sphere doesn't move, so use this only
// for characters that don't, either. Others don't need it, because only visible meshes are skinned.
class CustomCulling : public SphereCulling {
 public:
  Ref<::SkinnedMeshManager> SkinnedMeshManager;

 protected:
  void WhenStarted() override { SetCamera(); }
  Vec3 Centre() const override;
  void Show(bool visible) override;
};
