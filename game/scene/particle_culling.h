// What nobody sees rests: particle effects, and the meshes of characters.
#pragma once

#include "engine/picture/culling.h"

class ParticleRenderer;
class Particles;
class SkinnedMeshManager;

// A sphere around the object that tells when the player's camera sees it.
class SphereCulling : public Component {
 public:
  // Set by the scene.
  float cullingRadius = 10;
  Vec3 offsetCenter{0};

  void SetCamera();  // the player's of this moment; without one nothing is seen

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

// For a character that keeps its place, as the sphere does: out of sight its skinning stays as it is. Who
// walks about needs none, since only what a camera sees is bent at all.
class CustomCulling : public SphereCulling {
 public:
  Ref<::SkinnedMeshManager> SkinnedMeshManager;

 protected:
  void WhenStarted() override { SetCamera(); }
  Vec3 Centre() const override;
  void Show(bool visible) override;
};
