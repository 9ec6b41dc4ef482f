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
  explicit Pool(const std::string& name, const PoolLimits& limits = {});  // of templates without own ones

  SceneObject& Group() const;             // parent of all instances; may be moved
  PoolLimits& For(const Template& what);  // may be written after the first Take

  // Reuse deactivates and activates: particles begin anew, sounds stop.
  SceneObject& Take(const Template& what, Vec3 position, Quat rotation);
  // Forgotten when the instance is taken again before. One whose sound has ended goes back by itself, unless
  // its return is set already.
  void Return(SceneObject& instance, float after = 0);
  const Template* TemplateOf(const SceneObject& instance) const;  // none for a stranger

  bool Gone() const { return !group_; }
  void ReturnDue();  // each frame: what is due goes back, what has idled too long ends

 private:
  struct Instance {
    Ref<SceneObject> object;
    double returnAt = 0;  // 0: not set
    double idleSince = 0;
    bool sounded = false;
  };
  struct Shelf {
    const Template* what = nullptr;
    PoolLimits limits{};
    std::vector<Instance> live{}, idle{};  // oldest first
    bool stocked = false;                  // the preloaded ones are made
  };
  Shelf& ShelfOf(const Template& what);
  Instance Fetch(Shelf& shelf);
  Instance Make(const Template& what) const;
  void PutBack(Shelf& shelf, std::size_t live);
  static bool IsDue(Instance& instance);

  Ref<SceneObject> group_;
  const PoolLimits limits_;
  std::deque<Shelf> shelves_;
};

void StartPools();  // called by StartWorld()

namespace Pools {

Pool& Create(const std::string& name, const PoolLimits& limits = {});  // a living one stays as it is
Pool* Find(std::string_view name);                                     // none once its group is gone
void Destroy(std::string_view name);

}
