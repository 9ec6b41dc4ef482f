#include "engine/physics/collider_space.h"

#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/physics/simulation.h"

namespace {

constexpr float kSlack = 0.3f;  // metres around what has moved, which so keeps its place in the tree longer

btDbvtVolume BoundsOf(Vec3 centre, Vec3 half) {
  return btDbvtVolume::FromCE(ToBullet(centre), ToBullet(half));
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
  entry.object->Follow();
  ++arrangement_;
  Update(entry);
}

void ColliderSpace::Leave(Collider& collider) {
  if (collider.place_ < 0) return;
  Entry& entry = entries_[collider.place_];
  if (entry.solid) Simulation::Shared().Forget(entry);
  if (entry.leaf) tree_.remove(entry.leaf);
  LeaveRoot(entry);
  ++arrangement_;
  entry = entries_.back();
  entry.collider->place_ = collider.place_;
  entries_.pop_back();
  collider.place_ = -1;
}

void ColliderSpace::Refresh() {
  FindMoved(~LayerMask{0});
  SceneObject::MovedRoots().clear();
  UpdateOutdated();
}
void ColliderSpace::Refresh(LayerMask layers) {
  FindMoved(layers);
  UpdateOutdated();
}

// Looks only where something has moved: there are hundreds of colliders, and many casts in each frame.
void ColliderSpace::FindMoved(LayerMask layers) {
  for (const SceneObject* root : SceneObject::MovedRoots()) {
    const auto below = belowRoots_.find(root);
    if (below == belowRoots_.end()) continue;
    for (const Collider* collider : below->second) {
      const SceneObject& object = collider->Owner();
      if ((layers & LayerBit(object.layer)) && Of(*collider).pose != object.PoseVersion())
        outdated_.push_back(collider->place_);
    }
  }
}

void ColliderSpace::FindReshaped() {
  for (const Entry& entry : entries_) {
    if (entry.centre != *entry.collider->centre || entry.sizes != entry.collider->Sizes())
      outdated_.push_back(entry.collider->place_);
  }
}

void ColliderSpace::UpdateOutdated() {
  if (!changedBodies_.empty()) FindBodies();
  if (std::exchange(watchedChanges_, watchedChanges) != watchedChanges) FindReshaped();
  std::sort(outdated_.begin(), outdated_.end());  // or the tree's shape would depend on who moved first
  for (const int place : outdated_) Update(entries_[place]);
  outdated_.clear();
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
  ++arrangement_;
}

bool ColliderSpace::MayBlock(const Collider& one, const Collider& other) {
  if (one.trigger || other.trigger || one.castsOnly || other.castsOnly) return false;
  if (!Physics::Meet(one.Owner().layer, other.Owner().layer)) return false;
  const Collider& younger = one.age_ > other.age_ ? one : other;
  const std::uint64_t older = std::min(one.age_, other.age_);
  return std::find(younger.ignored_.begin(), younger.ignored_.end(), older) == younger.ignored_.end();
}

void ColliderSpace::Update(Entry& entry) {
  if (entry.pose < SceneObject::NewestParent()) FindPlace(entry);
  entry.pose = entry.object->PoseVersion();
  const Vec3 centre = std::exchange(entry.centre, entry.collider->centre);
  const Vec3 sizes = std::exchange(entry.sizes, entry.collider->Sizes());
  const WorldShape shape = entry.collider->Shape();
  if (!IsSound(shape)) return;  // it stays where it was
  if (centre != entry.centre || sizes != entry.sizes || !Near(shape.half, entry.shape.half))
    ++entry.reshapings;
  entry.shape = shape;
  ++entry.changes;
  if (entry.solid) Simulation::Shared().LookAt(*entry.solid);
  const Vec3 half = shape.HalfBounds();
  btDbvtVolume room = BoundsOf(shape.centre, half);
  if (!entry.leaf) {
    entry.leaf = tree_.insert(room, entry.collider);
  } else if (!entry.leaf->volume.Contain(room)) {
    room.Expand(ToBullet(Vec3{kSlack}));
    tree_.update(entry.leaf, room);
  }
}

const std::vector<Collider*>& ColliderSpace::Triggers() {
  if (std::exchange(triggersFound_, Arrangement()) == Arrangement()) return triggers_;
  triggers_.clear();
  for (const Entry& entry : entries_) {
    if (entry.collider->trigger) triggers_.push_back(entry.collider);
  }
  return triggers_;
}

void ColliderSpace::FindPlace(Entry& entry) {
  ++arrangement_;
  entry.body = entry.collider->Body();
  const SceneObject& root = entry.object->Root();
  if (&root == entry.root) return;
  LeaveRoot(entry);
  entry.root = &root;
  belowRoots_[&root].push_back(entry.collider);
}

void ColliderSpace::LeaveRoot(const Entry& entry) {
  const auto below = belowRoots_.find(entry.root);
  if (below == belowRoots_.end()) return;
  std::erase(below->second, entry.collider);
  if (below->second.empty()) belowRoots_.erase(below);
}
