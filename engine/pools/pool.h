// Reuses instances of templates instead of destroying them.
#pragma once

#include "engine/scene/template.h"

struct PoolLimits {
  int preload = 0;   // instances created when the template is first used
  int limit = 0;     // instances in use; when it is reached, the oldest one is reused; 0: no limit
  int keepIdle = 0;  // idle instances beyond this number are destroyed after idleSeconds; 0: never
  float idleSeconds = 0;
};

class Pool {
 public:
  // `limits` apply to templates without their own.
  explicit Pool(const std::string& name, const PoolLimits& limits = {});

  SceneObject& Group() const;             // the parent of all instances; may be moved
  PoolLimits& For(const Template& what);  // the template's own limits; can be changed at any time

  // A reused instance is deactivated and activated again, so its particles restart and its sounds stop.
  SceneObject& Take(const Template& what, Vec3 position, Quat rotation);
  // Takes an instance back, after the given seconds if any. Taking it again before that cancels the return.
  // An instance whose sound has ended returns automatically, unless its return is already scheduled.
  void Return(SceneObject& instance, float after = 0);
  const Template* TemplateOf(const SceneObject& instance) const;  // null if it isn't from this pool

  bool Gone() const { return !group_; }
  void ReturnDue();  // called in every frame; also destroys instances that were idle for too long

 private:
  struct Instance {
    Ref<SceneObject> object;
    double returnAt = 0;  // 0: not scheduled
    double idleSince = 0;
    bool sounded = false;
  };
  struct Shelf {
    const Template* what = nullptr;
    PoolLimits limits{};
    std::vector<Instance> live{}, idle{};  // oldest first
    bool stocked = false;                  // the preloaded instances have been created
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

Pool& Create(const std::string& name, const PoolLimits& limits = {});  // returns the existing pool, if any
Pool* Find(std::string_view name);                                     // null once its group is destroyed
void Destroy(std::string_view name);

}
