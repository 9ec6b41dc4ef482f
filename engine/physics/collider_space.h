// All colliders that are switched on, found by their place. Whoever asks gets them as they stand at this
// moment.
#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/collider_group.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"

struct Solid;

class ColliderSpace {
  struct Group;

 public:
  struct Entry {
    Collider* collider = nullptr;
    SceneObject* object = nullptr;
    const SceneObject* root = nullptr;
    WorldShape shape;
    Ref<RigidBody> body;
    Solid* solid = nullptr;  // its part in the simulation; see Join()
    Group* group = nullptr;
    bool mover = false;
    std::uint32_t changes = 0;  // grows with each change of shape, pose or body
    std::uint64_t pose = 0;
    Vec3 centre{0}, sizes{0};
    btDbvtNode* leaf = nullptr;
  };

  static ColliderSpace& Shared();

  void Enter(Collider& collider);
  void Leave(Collider& collider);
  void BodyChanged(SceneObject& owner) { changedBodies_.emplace_back(&owner); }  // it came or went there

  // Looks at what has moved or changed since the last time; the questions below don't. Groups wait until one
  // of these comes near them.
  void Refresh();
  void Join(Entry& entry, Solid* solid);  // none: it leaves the simulation
  std::vector<Entry>& Entries() { return entries_; }
  const std::vector<Collider*>& Triggers();
  // Another one once a collider has come or gone, has another body or another setting.
  std::uint64_t Arrangement() const { return arrangement_ + watchedChanges; }
  Entry& Of(const Collider& collider) { return entries_[collider.place_]; }
  const Entry& Of(const Collider& collider) const { return entries_[collider.place_]; }

  // Whether the two would stop each other, by their switches, layers and Physics::Ignore().
  static bool MayBlock(const Collider& one, const Collider& other);

  // Calls visit(entry) for all whose bounds lie in the way or in the box. `direction` has length 1.
  template <class Visit>
  void OnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit);
  template <class Visit>
  void In(Vec3 centre, Vec3 half, Visit&& visit);
  // Only those that take part in the simulation. They never wait.
  template <class Visit>
  void SolidsOnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit);
  template <class Visit>
  void SolidsIn(Vec3 centre, Vec3 half, Visit&& visit);

 private:
  using Colliders = std::vector<Collider*>;
  struct Group {
    const ColliderGroup* owner;  // above them all, as is the root
    const SceneObject* root;
    Colliders colliders;
    int solids = 0;        // how many take part in the simulation: then they are looked at after each move
    bool waiting = false;  // they have moved since they were last looked at
    Vec3 centre{0};        // where they lie now, while they wait
    float reach = 0;
  };

  template <class Visit>
  struct Visitor : btDbvt::ICollide {
    const std::vector<Entry>& entries;
    Visit& visit;
    Visitor(const std::vector<Entry>& entries, Visit& visit) : entries(entries), visit(visit) {}
    void Process(const btDbvtNode* leaf) {
      const Entry& entry = entries[static_cast<Collider*>(leaf->data)->place_];
      if (!entry.group || !entry.group->waiting) visit(entry);  // it was there
    }
  };
  void FindBodies();
  void FindMoved();
  void FindMoved(const Colliders& colliders);
  void LetWait(Group& group);
  void CatchUp(Group& group);
  void CatchUpOnWay(Vec3 from, float radius, Vec3 direction, float length);
  void CatchUpIn(Vec3 centre, Vec3 half);
  template <class Visit>
  void SearchWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit);
  template <class Visit>
  void Search(Vec3 centre, Vec3 half, Visit&& visit);
  void FindReshaped();
  void UpdateOutdated();
  void Update(Entry& entry);
  void FindPlace(Entry& entry);  // in the scene's tree
  void LeavePlace(Entry& entry);
  Group& GroupOf(const ColliderGroup& owner, const SceneObject& root);

  std::vector<Entry> entries_;
  btDbvt tree_;
  btAlignedObjectArray<const btDbvtNode*> stack_;
  std::unordered_map<const SceneObject*, Colliders> belowRoots_;  // without those in groups
  std::vector<std::unique_ptr<Group>> groups_;
  std::vector<int> outdated_;                    // places of the entries to be updated
  std::vector<Ref<SceneObject>> changedBodies_;  // where one came or went since the last look
  std::uint64_t newestParent_ = 0;               // at the last look
  std::uint64_t arrangement_ = 0;
  std::vector<Collider*> triggers_;
  std::uint64_t triggersFound_ = 0;   // in this arrangement
  std::uint64_t watchedChanges_ = 0;  // up to the last look
};

inline btVector3 ToBullet(Vec3 v) {
  return {v.x, v.y, v.z};
}
inline Vec3 FromBullet(const btVector3& v) {
  return {v.x(), v.y(), v.z()};
}

template <class Visit>
void ColliderSpace::OnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit) {
  CatchUpOnWay(from, radius, direction, length);
  SearchWay(from, radius, direction, length, visit);
}

template <class Visit>
void ColliderSpace::SolidsOnWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit) {
  SearchWay(from, radius, direction, length, [&](const Entry& entry) {
    if (entry.solid) visit(entry);
  });
}

template <class Visit>
void ColliderSpace::SearchWay(Vec3 from, float radius, Vec3 direction, float length, Visit&& visit) {
  if (!tree_.m_root) return;
  btVector3 inverse;
  unsigned int signs[3];
  for (int axis = 0; axis < 3; ++axis) {
    inverse[axis] = direction[axis] == 0 ? btScalar(BT_LARGE_FLOAT) : 1 / direction[axis];
    signs[axis] = inverse[axis] < 0;
  }
  const btVector3 reach(radius, radius, radius);
  Visitor<std::remove_reference_t<Visit>> visitor(entries_, visit);
  tree_.rayTestInternal(tree_.m_root, ToBullet(from), ToBullet(from), inverse, signs, length, -reach, reach,
                        stack_, visitor);
}

template <class Visit>
void ColliderSpace::In(Vec3 centre, Vec3 half, Visit&& visit) {
  CatchUpIn(centre, half);
  Search(centre, half, visit);
}

template <class Visit>
void ColliderSpace::SolidsIn(Vec3 centre, Vec3 half, Visit&& visit) {
  Search(centre, half, [&](const Entry& entry) {
    if (entry.solid) visit(entry);
  });
}

template <class Visit>
void ColliderSpace::Search(Vec3 centre, Vec3 half, Visit&& visit) {
  Visitor<std::remove_reference_t<Visit>> visitor(entries_, visit);
  const auto bounds = btDbvtVolume::FromCE(ToBullet(centre), ToBullet(half));
  tree_.collideTVNoStackAlloc(tree_.m_root, bounds, stack_, visitor);
}
