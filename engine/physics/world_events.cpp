/*
 * Collect gathers what happened in a step, and Tell passes it on to the components of both
 * colliders. Collect finds changes by comparing the trigger overlaps and contacts of this step
 * with sorted lists of pairs from earlier ones. Handlers may destroy or disable anything, so
 * events hold Wakings instead of pointers, and TellSide resolves these again before each call.
 * Tell belongs between two calls of Collect, since Collect clears the events of the step before.
 */
#include "engine/physics/world_events.h"

#include "engine/base/log.h"

namespace {

// Steps without contact after which a touch ends. Without this, a rolling object would start many touches.
constexpr int kLoose = 5;

}

WorldEvents::Waking::Waking(Collider& collider)
    : age(collider.age_), count(collider.wakings_), collider(&collider) {}

Collider* WorldEvents::Waking::Get() const {
  Collider* found = collider.Get();
  const bool there = found && !found->Ending() && !found->Owner().Ending() && found->ActiveAndEnabled();
  // A collider that was disabled and enabled again is still the same object, but its count has
  // moved on, so the old Waking stays dead.
  return there && found->wakings_ == count ? found : nullptr;
}

void WorldEvents::Collect(const std::vector<ColliderTouch>& touches) {
  ++step_;
  events_.clear();
  ColliderSpace::Shared().Refresh();
  CollectTriggers();
  CollectTouches(touches);
}

void WorldEvents::CollectTriggers() {
  // After the swap, the pairs of the last step are in insideBefore_, and clearing keeps the memory
  // for reuse.
  std::swap(inside_, insideBefore_);
  inside_.clear();
  ColliderSpace& space = ColliderSpace::Shared();
  for (const Collider* collider : space.Triggers()) {
    const ColliderSpace::Entry& trigger = space.Of(*collider);
    space.MovingIn(trigger.shape.centre, trigger.shape.HalfBounds(), [&](const ColliderSpace::Entry& entry) {
      if (entry.collider->trigger) return;
      // Without the first check, two colliders without bodies would both have null here and count
      // as the same object.
      if (entry.body && entry.body == trigger.body) return;  // two parts of the same object
      if (Overlap(trigger.shape, entry.shape))
        inside_.push_back({Waking(*trigger.collider), Waking(*entry.collider)});
    });
  }
  // The binary searches below need both lists sorted; insideBefore_ was sorted in the last step.
  std::sort(inside_.begin(), inside_.end());
  const auto add = [&](Kind kind, const std::vector<Pair>& pairs, const std::vector<Pair>& without) {
    for (const Pair& pair : pairs) {
      if (!std::binary_search(without.begin(), without.end(), pair))
        events_.push_back({kind, pair.one, pair.other, {}});
    }
  };
  // If A and B were inside before and B and C are now, A has left, C has entered, and B causes no
  // event.
  add(Kind::Left, insideBefore_, inside_);
  add(Kind::Entered, inside_, insideBefore_);
}

void WorldEvents::CollectTouches(const std::vector<ColliderTouch>& touches) {
  const ColliderSpace& space = ColliderSpace::Shared();
  for (const ColliderTouch& touch : touches) {
    if (space.Of(*touch.one).mover || space.Of(*touch.other).mover) continue;
    Pair pair{Waking(*touch.one), Waking(*touch.other), step_};
    // Stored in a fixed order, so that a contact reported as A-B or as B-A finds the same entry.
    if (pair.other < pair.one) std::swap(pair.one, pair.other);
    const auto place = std::lower_bound(touching_.begin(), touching_.end(), pair);
    if (place != touching_.end() && *place == pair) {
      place->lastStep = step_;
      continue;
    }
    // Inserting at the lower bound keeps the list sorted. A second contact of this pair in the
    // same step finds the entry and adds no event.
    touching_.insert(place, pair);
    // Keeps the order of the touch instead of the sorted one, because its normal depends on which
    // collider is `one`.
    events_.push_back({Kind::Touched, Waking(*touch.one), Waking(*touch.other), touch});
  }
  // A pair last touched in step 10 is kept up to step 15 and removed at the end of step 16.
  // Contact in step 17 is then a new touch.
  std::erase_if(touching_, [&](const Pair& pair) { return pair.lastStep + kLoose < step_; });
}

void WorldEvents::Tell() {
  for (const Event& event : events_) {
    TellSide(event, event.one, event.other);
    TellSide(event, event.other, event.one);
  }
}

// Notifies the components on the collider's object and on its body's object. Disabled components are
// notified, too, if their object is active.
void WorldEvents::TellSide(const Event& event, const Waking& listener, const Waking& other) {
  Collider* collider = listener.Get();
  if (!collider || !other.Get()) return;
  // Copied, because handlers may add or remove components while the loop runs.
  listeners_.assign(collider->Owner().Components().begin(), collider->Owner().Components().end());
  const RigidBody* body = collider->Body();
  // If the body is on the collider's own object, its components are already listed and would be
  // told twice.
  if (body && &body->Owner() != &collider->Owner()) {
    listeners_.insert(listeners_.end(), body->Owner().Components().begin(), body->Owner().Components().end());
  }
  const bool first = listener == event.one;
  for (const Ref<Component>& ref : listeners_) {
    Component* component = ref.Get();
    // Resolved for each component, since the handler before may have ended either collider. The
    // remaining components are then not told.
    Collider* about = other.Get();
    if (!about || !listener.Get()) return;
    if (!component || component->Ending() || !component->Created()) continue;
    Guarded(component, [&] {
      switch (event.kind) {
        case Kind::Left:
          return Collider::TellLeft(*component, *about);
        case Kind::Entered:
          return Collider::TellEntered(*component, *about);
        case Kind::Touched:
          return Collider::TellTouched(*component,
                                       {about, about->Body(), first ? event.touch.onOther : event.touch.onOne,
                                        first ? event.touch.normal : -event.touch.normal});
      }
    });
  }
}
