// Reduces the particles of effects as the player moves away.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class ParticleRenderer;
class Particles;

class ParticleManager : public Component {
 public:
  struct ParticleGroup {
    Ref<Particles> particleSystem;
    std::uint8_t minCountParticle = 10, maxCountParticle = 200;
    std::uint8_t maxDistanceParticle = 10;  // metres over which the count falls from maximum to minimum

   private:
    friend class ParticleManager;
    Ref<ParticleRenderer> particleRender;
    bool renderDisable = false;
    int curCount = 0, oldCount = -1;
  };

  // Set by the scene.
  std::uint8_t minDistanceParticle = 5;  // up to this distance, in metres, the count is at its maximum
  float dividerCount = 1;
  std::vector<ParticleGroup> ParticlesGroup;

  void ParticleManagerUpdate(Vec3 camera);  // (0, 0, 0) disables all effects

 protected:
  void WhenStarted() override;

 private:
  int CountAt(const ParticleGroup& group, float distance) const;
  static void Apply(ParticleGroup& group);
};
