// Finds enabled colliders by position. Call Refresh() before a search, so that it uses their current poses.
#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/collider_group.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"

struct Solid;

class ColliderSpace {
 public:
  using Colliders = std::vector<Collider*>;
  struct Group {
    const ColliderGroup* owner;  // its object is above all these colliders, and so is `root`
    const SceneObject* root;
    Colliders colliders;
    Vec3 centre{0};  // the owner's current position
    float reach = 0;
    bool near = false;     // something that could hit them is falling nearby
    int solids = 0;        // how many are in the simulation; if any, all are updated after each move
    bool waiting = false;  // the colliders have moved; they are updated when something comes near
  };
  struct Entry {
    Collider* collider = nullptr;
    SceneObject* object = nullptr;
    Ref<RigidBody> body;
    Solid* solid = nullptr;  // its part in the simulation; see Join()
    Group* group = nullptr;
    bool mover = false;
    std::uint32_t changes = 0;  // increases with each change of shape, pose or body
    WorldShape shape;
    std::uint64_t pose = 0;
    Vec3 centre{0}, sizes{0};
    btDbvt* tree = nullptr;
    btDbvtNode* leaf = nullptr;
    const SceneObject* root = nullptr;

    bool IsWaiting() const { return group && group->waiting; }
  };

  static ColliderSpace& Shared();

  void Enter(Collider& collider);
  void Leave(Collider& collider);
  // Call this after a rigid body was added to the object or removed from it.
  void BodyChanged(SceneObject& owner) { changedBodies_.emplace_back(&owner); }

  // Updates colliders that have moved or changed since the last call. The searches below don't, except for
  // groups: those are updated when a search comes near them.
  void Refresh();
  void Join(Entry& entry, Solid* solid);  // null: removes it from the simulation
  std::vector<Entry>& Entries() { return entries_; }
  const std::vector<std::unique_ptr<Group>>& Groups() { return groups_; }
  const std::vector<Collider*>& Triggers();
  // Changes whenever a collider is added or removed, or its body or settings change.
  std::uint64_t Arrangement() const { return arrangement_ + watchedChanges; }
  Entry& Of(const Collider& collider) { return entries_[collider.place_]; }
  const Entry& Of(const Collider& collider) const { return entries_[collider.place_]; }

  // Whether the two would block each other, according to their settings, layers and Physics::Ignore().
  static bool MayBlock(const Collider& one, const Collider& other);

  // Calls visit(entry) for every collider whose bounds touch the box. May skip colliders below `own`.
  template <class Visit>
  void In(Vec3 centre, Vec3 half, const SceneObject* own, Visit&& visit);
  template <class Visit>
  void MovingIn(Vec3 centre, Vec3 half, Visit&& visit);  // only movers and the colliders of rigid bodies
  // The same for all colliders along a line, mostly nearer ones first. `visit` returns the length that is
  // still of interest: a search for the nearest hit shortens it with each hit. `direction` must have length
  // 1.
  template <class Visit>
  void OnWay(Vec3 from, float radius, Vec3 direction, float length, const SceneObject* own, Visit&& visit);
  // Only colliders in the simulation. These are always up to date.
  template <class Visit>
  void SolidsOnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit);
  template <class Visit>
  void SolidsIn(Vec3 centre, Vec3 half, Visit&& visit);

 private:
  // Metres; due to rounding, a box may seem to begin this far behind its contents.
  static constexpr float kRounding = 1e-3f;
  struct Way {
    Vec3 from, direction, inverse;
    float radius;

    Way(Vec3 from, float radius, Vec3 direction);
    float EntersAt(const btDbvtVolume& box) const;  // kInfinity if it doesn't
    bool Meets(const Group& group, float length) const;
  };
  void FindBodies();
  void FindMoved();
  void FindMoved(const Colliders& colliders);
  static void Locate(Group& group);
  void CatchUp(Group& group);
  void CatchUpIn(Vec3 centre, Vec3 half, const SceneObject* own);
  template <class Visit>
  float SearchWay(const Way& way, float length, Visit&& visit);  // returns the last result of `visit`
  template <class Visit>
  void Search(btDbvt& tree, Vec3 centre, Vec3 half, Visit&& visit);
  void FindReshaped();
  void UpdateOutdated();
  void Update(Entry& entry);
  void PutIntoTree(Entry& entry);
  void FindPlace(Entry& entry);  // finds its position in the scene's tree
  void LeavePlace(Entry& entry);
  Group& GroupOf(const ColliderGroup& owner, const SceneObject& root);

  std::vector<Entry> entries_;
  // moving_: movers and colliders of bodies, so that the tree of the level's colliders rarely changes.
  btDbvt still_, moving_;
  btAlignedObjectArray<const btDbvtNode*> stack_;
  // The parts of a tree that a search along a line still has to visit, with their distances. The nearest is
  // last.
  std::vector<std::pair<float, const btDbvtNode*>> ahead_;
  // Colliders below each root, except those in groups.
  std::unordered_map<const SceneObject*, Colliders> belowRoots_;
  std::vector<std::unique_ptr<Group>> groups_;
  std::vector<int> outdated_;  // indices of entries to update
  // Objects where a body was added or removed since the last Refresh.
  std::vector<Ref<SceneObject>> changedBodies_;
  std::uint64_t newestParent_ = 0;  // value at the last Refresh
  std::uint64_t arrangement_ = 0;
  std::vector<Collider*> triggers_;
  std::uint64_t triggersFound_ = 0;   // the arrangement for which triggers_ is valid
  std::uint64_t watchedChanges_ = 0;  // value at the last Refresh
};

inline btVector3 ToBullet(Vec3 v) {
  return {v.x, v.y, v.z};
}
inline Vec3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}

inline float ColliderSpace::Way::EntersAt(const btDbvtVolume& box) const {
  const Vec3 one = (FromBullet(box.Mins()) - radius - from) * inverse;
  const Vec3 other = (FromBullet(box.Maxs()) + radius - from) * inverse;
  const Vec3 in = glm::min(one, other), out = glm::max(one, other);
  const float enters = std::max({in.x, in.y, in.z, 0.0f});
  return enters <= std::min({out.x, out.y, out.z}) ? enters : kInfinity;
}

template <class Visit>
void ColliderSpace::OnWay(Vec3 from, float radius, Vec3 direction, float length, const SceneObject* own,
                          Visit&& visit) {
  const Way way(from, radius, direction);
  length = SearchWay(way, length, visit);
  for (const auto& group : groups_) {
    if (!group->waiting || group->root == own || !way.Meets(*group, length)) continue;
    CatchUp(*group);
    for (const Collider* collider : group->colliders) length = visit(Of(*collider));
  }
}

template <class Visit>
void ColliderSpace::SolidsOnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit) {
  SearchWay(Way(from, radius, direction), length,
            [&](const Entry& entry) { return length = entry.solid ? visit(entry) : length; });
}

// Searches the nearer half of each branch first, so that it can skip everything behind a wall.
template <class Visit>
float ColliderSpace::SearchWay(const Way& way, float length, Visit&& visit) {
  ahead_.clear();
  for (const btDbvt* tree : {&moving_, &still_}) {
    if (tree->m_root) ahead_.emplace_back(0.0f, tree->m_root);
  }
  while (!ahead_.empty()) {
    const auto [enters, node] = ahead_.back();
    ahead_.pop_back();
    if (enters > length + kRounding) continue;
    if (node->isleaf()) {
      const Entry& entry = entries_[node->dataAsInt];
      if (!entry.IsWaiting()) length = visit(entry);
      continue;
    }
    std::pair near(way.EntersAt(node->childs[0]->volume), node->childs[0]);
    std::pair far(way.EntersAt(node->childs[1]->volume), node->childs[1]);
    if (far.first < near.first) std::swap(near, far);
    for (const auto& half : {far, near}) {
      if (half.first < kInfinity) ahead_.push_back(half);
    }
  }
  return length;
}

template <class Visit>
void ColliderSpace::In(Vec3 centre, Vec3 half, const SceneObject* own, Visit&& visit) {
  CatchUpIn(centre, half, own);
  for (btDbvt* tree : {&moving_, &still_}) Search(*tree, centre, half, visit);
}

template <class Visit>
void ColliderSpace::MovingIn(Vec3 centre, Vec3 half, Visit&& visit) {
  CatchUpIn(centre, half, nullptr);
  Search(moving_, centre, half, visit);
}

template <class Visit>
void ColliderSpace::SolidsIn(Vec3 centre, Vec3 half, Visit&& visit) {
  const auto visitSolid = [&](const Entry& entry) {
    if (entry.solid) visit(entry);
  };
  for (btDbvt* tree : {&moving_, &still_}) Search(*tree, centre, half, visitSolid);
}

template <class Visit>
void ColliderSpace::Search(btDbvt& tree, Vec3 centre, Vec3 half, Visit&& visit) {
  struct Visitor : btDbvt::ICollide {
    const std::vector<Entry>& entries;
    std::remove_reference_t<Visit>& visit;
    Visitor(const std::vector<Entry>& entries, Visit& visit) : entries(entries), visit(visit) {}
    void Process(const btDbvtNode* leaf) {
      const Entry& entry = entries[leaf->dataAsInt];
      if (!entry.IsWaiting()) visit(entry);
    }
  };
  Visitor visitor(entries_, visit);
  const auto bounds = btDbvtVolume::FromCE(ToBullet(centre), ToBullet(half));
  tree.collideTVNoStackAlloc(tree.m_root, bounds, stack_, visitor);
}
