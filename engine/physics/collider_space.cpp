/*
 * Keeps an entry with the world shape of each entered collider, and a leaf for it in one of two
 * bounding volume trees. Refresh collects the entries that have moved, then those whose settings
 * have changed, and updates them together. A moved group with no collider in the simulation is
 * usually just marked as waiting, and catches up when a search comes near or one of its colliders
 * joins the simulation. A collider's place_, its index in entries_ and its leaf's dataAsInt must
 * agree, because entries are looked up through both.
 */
#include "engine/physics/collider_space.h"

#include "engine/physics/character_mover.h"
#include "engine/physics/layers.h"
#include "engine/physics/simulation.h"

namespace {

// Metres around colliders that have moved, so that their entry in the tree changes less often.
constexpr float kSlack = 0.3f;

btDbvtVolume BoundsOf(Vec3 centre, Vec3 half) {
  return btDbvtVolume::FromCE(ToBullet(centre), ToBullet(half));
}

bool IsSound(const WorldShape& shape) {
  return IsFinite(shape.centre) && IsFinite(shape.half) && IsFinite(shape.radius) &&
         IsFinite(shape.axes[0]) && IsFinite(shape.axes[1]) && IsFinite(shape.axes[2]);
}

}

ColliderSpace& ColliderSpace::Shared() {
  // Never destroyed, because static colliders may still use it.
  static ColliderSpace& space = *new ColliderSpace;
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

// Fills the gap with the last entry, so that removal moves only one. If place 1 of 5 leaves, entry
// 4 moves there, and its collider and leaf are told the new index. References to entries don't
// survive this. place_ is reset last, because the leaving collider may itself be the last entry.
void ColliderSpace::Leave(Collider& collider) {
  if (collider.place_ < 0) return;
  Entry& entry = entries_[collider.place_];
  if (entry.solid) Simulation::Shared().Forget(entry);
  if (entry.leaf) entry.tree->remove(std::exchange(entry.leaf, nullptr));
  LeavePlace(entry);
  ++arrangement_;
  entry = entries_.back();
  entry.collider->place_ = collider.place_;
  if (entry.leaf) entry.leaf->dataAsInt = collider.place_;
  entries_.pop_back();
  collider.place_ = -1;
}

void ColliderSpace::Refresh() {
  FindMoved();
  SceneObject::MovedRoots().clear();
  UpdateOutdated();
}

// Only checks where something has moved, because there are hundreds of colliders, and many casts in each
// frame.
void ColliderSpace::FindMoved() {
  const auto& moved = SceneObject::MovedRoots();
  for (const SceneObject* root : moved) {
    if (const auto below = belowRoots_.find(root); below != belowRoots_.end()) FindMoved(below->second);
  }
  for (const auto& group : groups_) {
    if (std::find(moved.begin(), moved.end(), group->root) == moved.end()) continue;
    Locate(*group);
    // After any change of parents, the group can't wait: its colliders may now belong elsewhere,
    // which only Update finds out. Colliders in the simulation must be current after each move, so
    // they rule out waiting, too.
    group->waiting = group->solids == 0 && newestParent_ == SceneObject::NewestParent();
    if (!group->waiting) FindMoved(group->colliders);
  }
  newestParent_ = SceneObject::NewestParent();
}
void ColliderSpace::FindMoved(const Colliders& colliders) {
  for (const Collider* collider : colliders) {
    if (Of(*collider).pose != collider->Owner().PoseVersion()) outdated_.push_back(collider->place_);
  }
}

void ColliderSpace::Locate(Group& group) {
  const SceneObject& object = group.owner->Owner();
  const Vec3 scale = glm::abs(object.WorldScale());
  group.centre = object.Position();
  // The largest scale keeps the sphere big enough for every axis: a reach of 4 at scale (1, -2, 1)
  // becomes 8.
  group.reach = group.owner->reach * std::max({scale.x, scale.y, scale.z});
}

void ColliderSpace::CatchUp(Group& group) {
  group.waiting = false;
  FindMoved(group.colliders);
  UpdateOutdated();
}
void ColliderSpace::CatchUpIn(Vec3 centre, Vec3 half, const SceneObject* own) {
  for (const auto& group : groups_) {
    if (!group->waiting || group->root == own) continue;
    // The point of the box that is nearest to the group. For a box from 0 to 2 and a group at 5 on
    // the same axis, it is 2; the distance of 3 is within a reach of 4, so the group is updated.
    const Vec3 nearest = glm::clamp(group->centre, centre - half, centre + half);
    if (Distance(nearest, group->centre) <= group->reach) CatchUp(*group);
  }
}

ColliderSpace::Way::Way(Vec3 from, float radius, Vec3 direction)
    : from(from), direction(direction), radius(radius) {
  // A large finite number replaces infinity, since EntersAt would get NaN from 0 times infinity if
  // a box's side were exactly at `from`.
  for (int axis = 0; axis < 3; ++axis)
    inverse[axis] = direction[axis] == 0 ? BT_LARGE_FLOAT : 1 / direction[axis];
}

bool ColliderSpace::Way::Meets(const Group& group, float length) const {
  const float nearest = glm::clamp(glm::dot(group.centre - from, direction), 0.0f, length);
  return Distance(from + direction * nearest, group.centre) <= group.reach + radius;
}

void ColliderSpace::Join(Entry& entry, Solid* solid) {
  if (Group* const group = entry.group) {
    if (group->waiting) CatchUp(*group);
    // Adds 1 when it joins, subtracts 1 when it leaves, and changes nothing when one solid
    // replaces another. Needs the old entry.solid, so it must come before the assignment.
    group->solids += (solid != nullptr) - (entry.solid != nullptr);
  }
  entry.solid = solid;
}

void ColliderSpace::FindReshaped() {
  for (const Entry& entry : entries_) {
    if (entry.centre != *entry.collider->centre || entry.sizes != entry.collider->Sizes())
      outdated_.push_back(entry.collider->place_);
  }
}

void ColliderSpace::UpdateOutdated() {
  if (!changedBodies_.empty()) FindBodies();
  // The counter tells that some setting has changed, but not which, so all entries are compared.
  if (std::exchange(watchedChanges_, watchedChanges) != watchedChanges) FindReshaped();
  // Sorted, so that the tree's shape doesn't depend on the order of the movements.
  std::sort(outdated_.begin(), outdated_.end());
  for (const int index : outdated_) Update(entries_[index]);
  outdated_.clear();
}

// Finds out to which bodies the colliders below belong now. Changes nothing else, so that bodies at rest
// aren't woken.
void ColliderSpace::FindBodies() {
  for (const Ref<SceneObject>& owner : changedBodies_) {
    if (!owner) continue;
    for (const Collider* collider : owner->GetAllBelow<Collider>()) {
      if (collider->place_ < 0) continue;
      Entry& entry = Of(*collider);
      entry.body = collider->Body();
      // Without a leaf, its shape has never been finite and must stay out of the trees.
      if (entry.leaf) PutIntoTree(entry);
    }
  }
  changedBodies_.clear();
  ++arrangement_;
}

bool ColliderSpace::MayBlock(const Collider& one, const Collider& other) {
  if (one.trigger || other.trigger || one.castsOnly || other.castsOnly) return false;
  if (!Physics::Meet(one.Owner().layer, other.Owner().layer)) return false;
  // Only the younger one's list is searched, for the age of the older one: with ages 3 and 8, the
  // list of 8 must contain 3. The order of the arguments therefore doesn't matter here.
  const Collider& younger = one.age_ > other.age_ ? one : other;
  const std::uint64_t older = std::min(one.age_, other.age_);
  return std::find(younger.ignored_.begin(), younger.ignored_.end(), older) == younger.ignored_.end();
}

void ColliderSpace::Update(Entry& entry) {
  // Must come before the new pose version is stored: the old one shows whether a parent has
  // changed since the last update.
  if (entry.pose < SceneObject::NewestParent()) FindPlace(entry);
  entry.pose = entry.object->PoseVersion();
  const Vec3 centre = std::exchange(entry.centre, entry.collider->centre);
  const Vec3 sizes = std::exchange(entry.sizes, entry.collider->Sizes());
  const WorldShape shape = entry.collider->Shape();
  // A collider whose shape has never been finite gets no leaf, so no search finds it. The pose is
  // already stored, so the next attempt waits for another movement or change.
  if (!IsSound(shape)) return;  // keep the old shape
  const bool reshaped = centre != entry.centre || sizes != entry.sizes || !Near(shape.half, entry.shape.half);
  entry.shape = shape;
  ++entry.changes;
  if (entry.solid) Simulation::Shared().LookAt(*entry.solid, reshaped);
  PutIntoTree(entry);
}

void ColliderSpace::PutIntoTree(Entry& entry) {
  btDbvt* const tree = entry.mover || entry.body ? &moving_ : &still_;
  btDbvtVolume room = BoundsOf(entry.shape.centre, entry.shape.HalfBounds());
  if (entry.leaf && entry.tree != tree) entry.tree->remove(std::exchange(entry.leaf, nullptr));
  entry.tree = tree;
  if (!entry.leaf) {
    entry.leaf = tree->insert(room, nullptr);
    // Shares its storage with the data pointer passed to insert, so it can only be set afterwards.
    entry.leaf->dataAsInt = entry.collider->place_;
  } else if (!entry.leaf->volume.Contain(room)) {
    // Only colliders that leave their box get the slack; those that never move keep tight bounds.
    // Afterwards, one can move 0.3 m along each axis before the tree changes again.
    room.Expand(ToBullet(Vec3{kSlack}));
    tree->update(entry.leaf, room);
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
  const auto* owner = entry.object->GetAbove<ColliderGroup>();
  if (&root == entry.root && owner == (entry.group ? entry.group->owner : nullptr)) return;
  LeavePlace(entry);
  entry.root = &root;
  if (owner) {
    entry.group = &GroupOf(*owner, root);
    entry.group->colliders.push_back(entry.collider);
    entry.group->solids += entry.solid != nullptr;
  } else {
    belowRoots_[&root].push_back(entry.collider);
  }
}

ColliderSpace::Group& ColliderSpace::GroupOf(const ColliderGroup& owner, const SceneObject& root) {
  // Both must match: when an owner gets a new root, its colliders change over one by one, so the
  // old and the new group exist side by side for a while.
  for (const auto& group : groups_) {
    if (group->owner == &owner && group->root == &root) return *group;
  }
  groups_.push_back(std::make_unique<Group>(&owner, &root));
  Locate(*groups_.back());
  return *groups_.back();
}

void ColliderSpace::LeavePlace(Entry& entry) {
  if (Group* const group = std::exchange(entry.group, nullptr)) {
    group->solids -= entry.solid != nullptr;
    std::erase(group->colliders, entry.collider);
    if (group->colliders.empty()) std::erase_if(groups_, [&](const auto& one) { return one.get() == group; });
    return;
  }
  const auto below = belowRoots_.find(entry.root);
  // A new entry has neither a group nor a root yet, so there is nothing to leave.
  if (below == belowRoots_.end()) return;
  std::erase(below->second, entry.collider);
  if (below->second.empty()) belowRoots_.erase(below);
}
