// What the simulation knows of a body that falls, with all its colliders, or of a single collider that
// doesn't.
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
  RigidBody* body = nullptr;         // none: a collider that code moves, or nobody
  std::vector<Collider*> colliders;  // in the order of the compound's parts

  // How it was built.
  std::vector<std::unique_ptr<btCollisionShape>> shapes;
  std::unique_ptr<btRigidBody> rigid;
  Vec3 middle{0};       // where the centre of mass lies from the object, turned with it
  Quat turn = kNoTurn;  // and how its axes are turned there
  float mass = 0;
  bool reshaped = true;  // a collider has other sizes since then, or another place on its object

  std::uint64_t pose = 0;     // of the object, as last written or read
  std::uint32_t changes = 0;  // of a single collider, as last read
  bool due = false;           // it will be looked at in the next step

  bool Falls() const { return body != nullptr; }
  Collider& Part(int index) const { return *colliders[colliders.size() > 1 && index >= 0 ? index : 0]; }

  void Build();           // anew, from its colliders and its body as they stand
  bool Outdated() const;  // its colliders or its mass are others by now
  void Place();           // where its object stands now
  void MoveAlong();       // the same, and what it touches is carried along, unless it has jumped
  void WriteBack();       // moves its object to where it has fallen

 private:
  const SceneObject& Object() const;  // that it moves, or that moves it
  btTransform BuildShape();           // the last of the shapes is the whole; gives its pose in the world
};
