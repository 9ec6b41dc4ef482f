// Instances of templates that are used again instead of being destroyed.
#pragma once

#include "engine/scene/template.h"

struct PoolLimits {
  int preload = 0;   // made when the template first comes in
  int limit = 0;     // live instances, beyond which the oldest is taken again; 0: any number
  int keepIdle = 0;  // idle ones beyond this many are destroyed after idleSeconds; 0: all are kept
  float idleSeconds = 0;
};

class Pool {
 public:
  explicit Pool(const std::string& name);
  ~Pool();

  SceneObject& Group();                   // parent of all instances; may be moved
  PoolLimits& For(const Template& what);  // may be written after the first Take

  // Reuse deactivates and activates: particles begin anew, sounds stop. One with a sound source goes back by
  // itself when its clip has ended, unless its return is set already.
  SceneObject& Take(const Template& what, Vec3 position, Quat rotation);
  void Return(SceneObject& instance, float after = 0);
  const Template* TemplateOf(const SceneObject& instance) const;  // none for a stranger

 private:
  struct State;
  std::unique_ptr<State> state_;
};

namespace Pools {

Pool& Create(const std::string& name);  // the living one, when the name is in use
Pool* Find(std::string_view name);      // none once its group is gone
void Destroy(std::string_view name);

}
