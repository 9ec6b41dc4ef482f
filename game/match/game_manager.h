// The match scene's manager.
#pragma once

#include "engine/scene/component.h"

class kv_GameManager : public Component {
 public:
  enum class PullManagers {
    BulletHoles,
    BulletOnHitParticles,
    BulletAudio,
    FootStepAudio,
    EjectedShells
  };  // pools

  bool IsTutor = false;  // set on the tutorial's scene

 protected:
  void WhenCreated() override;
};
