// A part of the simulation: either a falling body with all its colliders, or a single collider that doesn't
// fall.
#pragma once

#include <btBulletDynamicsCommon.h>

#include "engine/physics/collider_space.h"

inline btQuaternion ToBullet(Quat q) {
  return {q.x, q.y, q.z, q.w};
}
inline Quat FromBullet(const btQuaternion& q) {
  return {q.w(), q.x(), q.y(), q.z()};
}

struct Solid {
  RigidBody* body = nullptr;         // null: a collider that doesn't fall
  std::vector<Collider*> colliders;  // in the order of the compound's parts

  // How it was built.
  std::vector<std::unique_ptr<btCollisionShape>> shapes;
  std::unique_ptr<btRigidBody> rigid;
  Vec3 middle{0};       // centre of mass relative to the object, along the object's axes
  Quat turn = kNoTurn;  // rotation relative to the object
  float mass = 0;
  bool reshaped = true;  // since it was built, a collider has changed its size or its place on the object

  std::uint64_t pose = 0;     // the object's PoseVersion() when its pose was last read or written
  std::uint32_t changes = 0;  // for a single collider: the `changes` of its entry when it was last read
  bool due = false;           // will be updated in the next step
  btTransform before;         // for a falling body: its pose before the last step

  bool Falls() const { return body != nullptr; }
  Collider& Part(int index) const { return *colliders[colliders.size() > 1 && index >= 0 ? index : 0]; }

  void Build();            // builds it again from the current state of its body and colliders
  bool Outdated() const;   // its colliders or mass have changed since it was built
  void Place();            // moves it to the current pose of its object
  void MoveAlong();        // the same, but carries along what touches it, unless it has jumped
  bool HasFallen() const;  // the last step has moved its object, and nothing else has since
  // The pose of its object after this share of the last step.
  std::pair<Vec3, Quat> ObjectPose(float share = 1) const;
  void WriteBack(float share = 1);  // moves its object there

 private:
  const SceneObject& Object() const;  // the object that it moves, or that moves it
  btTransform BuildShape();           // the last of `shapes` is the whole; returns its pose in the world
};
