#include "engine/physics/collider_space.h"

#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/physics/simulation.h"

namespace {

constexpr float kSlack = 0.02f;  // metres: a collider that moves less keeps its place in the tree

btDbvtVolume BoundsOf(const WorldShape& shape) {
  return btDbvtVolume::FromCE(ToBullet(shape.centre), ToBullet(shape.HalfBounds() + kSlack));
}

bool IsSound(const WorldShape& shape) {
  return IsFinite(shape.centre) && IsFinite(shape.half) && IsFinite(shape.radius) &&
         IsFinite(shape.axes[0]) && IsFinite(shape.axes[1]) && IsFinite(shape.axes[2]);
}

}

ColliderSpace& ColliderSpace::Shared() {
  static ColliderSpace& space = *new ColliderSpace;  // colliders in static fields may outlive any other
  return space;
}

void ColliderSpace::Enter(Collider& collider) {
  if (collider.place_ >= 0) return;
  collider.place_ = static_cast<int>(entries_.size());
  Entry& entry = entries_.emplace_back();
  entry.collider = &collider;
  entry.object = &collider.Owner();
  entry.mover = dynamic_cast<CharacterMover*>(&collider);
  Update(entry);
}

void ColliderSpace::Leave(Collider& collider) {
  if (collider.place_ < 0) return;
  Entry& entry = entries_[collider.place_];
  if (entry.solid) Simulation::Shared().Forget(entry);
  if (entry.leaf) tree_.remove(entry.leaf);
  entry = entries_.back();
  entry.collider->place_ = collider.place_;
  entries_.pop_back();
  collider.place_ = -1;
}

void ColliderSpace::Refresh() {
  if (!changedBodies_.empty()) FindBodies();
  const bool moved = std::exchange(newestPose_, SceneObject::NewestPose()) != SceneObject::NewestPose();
  for (Entry& entry : entries_) {
    if ((moved && entry.pose != entry.object->PoseVersion()) || entry.centre != entry.collider->centre ||
        entry.sizes != entry.collider->Sizes()) {
      Update(entry);
    }
  }
}

// Only the colliders below may belong to another body now. Nothing else is touched: it may have come to rest.
void ColliderSpace::FindBodies() {
  for (const Ref<SceneObject>& owner : changedBodies_) {
    if (!owner) continue;
    for (const Collider* collider : owner->GetAllBelow<Collider>()) {
      if (collider->place_ >= 0) Of(*collider).body = collider->Body();
    }
  }
  changedBodies_.clear();
}

bool ColliderSpace::MayBlock(const Collider& one, const Collider& other) {
  if (one.trigger || other.trigger || one.castsOnly || other.castsOnly) return false;
  if (!Physics::Meet(one.Owner().layer, other.Owner().layer)) return false;
  const Collider& younger = one.age_ > other.age_ ? one : other;
  const std::uint64_t older = std::min(one.age_, other.age_);
  return std::find(younger.ignored_.begin(), younger.ignored_.end(), older) == younger.ignored_.end();
}

void ColliderSpace::Update(Entry& entry) {
  entry.pose = entry.object->PoseVersion();
  const Vec3 centre = std::exchange(entry.centre, entry.collider->centre);
  const Vec3 sizes = std::exchange(entry.sizes, entry.collider->Sizes());
  entry.body = entry.collider->Body();
  const WorldShape shape = entry.collider->Shape();
  if (!IsSound(shape)) return;  // it stays where it was
  if (centre != entry.centre || sizes != entry.sizes || !Near(shape.half, entry.shape.half))
    ++entry.reshapings;
  entry.shape = shape;
  ++entry.changes;
  btDbvtVolume bounds = BoundsOf(shape);
  if (!entry.leaf) {
    entry.leaf = tree_.insert(bounds, entry.collider);
  } else if (!entry.leaf->volume.Contain(
                 btDbvtVolume::FromCE(ToBullet(shape.centre), ToBullet(shape.HalfBounds())))) {
    tree_.update(entry.leaf, bounds);
  }
}
