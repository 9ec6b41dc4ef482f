// Notifies components of triggers and touches. Collects all events of a step first, so that the handlers can
// disable, destroy and create anything.
#pragma once

#include "engine/physics/falling_world.h"

class WorldEvents {
 public:
  void Collect(const std::vector<ColliderTouch>& touches);
  void Tell();

 private:
  // A collider from the moment when it is enabled until it is disabled. Enabled again, it counts as a new
  // one.
  struct Waking {
    std::uint64_t age = 0;
    std::uint32_t count = 0;
    Ref<Collider> collider;

    Waking() = default;
    explicit Waking(Collider& collider);
    Collider* Get() const;  // null if it has been destroyed or disabled since then
    bool operator==(const Waking& other) const { return age == other.age && count == other.count; }
    bool operator<(const Waking& other) const {
      return std::tie(age, count) < std::tie(other.age, other.count);
    }
  };
  struct Pair {
    Waking one, other;
    int lastStep = 0;  // the last step in which they touched
    bool operator==(const Pair& pair) const { return one == pair.one && other == pair.other; }
    bool operator<(const Pair& pair) const { return one == pair.one ? other < pair.other : one < pair.one; }
  };
  enum class Kind { Left, Entered, Touched };
  struct Event {
    Kind kind;
    Waking one, other;
    ColliderTouch touch;
  };

  void CollectTriggers();
  void CollectTouches(const std::vector<ColliderTouch>& touches);
  void TellSide(const Event& event, const Waking& listener, const Waking& other);

  std::vector<Pair> inside_, insideBefore_;  // triggers and the colliders inside them, sorted
  std::vector<Pair> touching_;               // sorted
  std::vector<Event> events_;
  std::vector<Ref<Component>> listeners_;
  int step_ = 0;
};
