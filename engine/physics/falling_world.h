// The library's world with two rules of our own: who may touch whom is asked in every step, and fast bodies
// are swept along their way, so that none flies through a wall.
#pragma once

#include "engine/physics/solid.h"

// The beginning or going on of a touch between two colliders.
struct ColliderTouch {
  Collider *one = nullptr, *other = nullptr;
  Vec3 onOne{0}, onOther{0};  // the points on their surfaces
  Vec3 normal{0};             // from the other one to this one
};

class FallingWorld {
 public:
  FallingWorld();
  ~FallingWorld();

  void Add(Solid& solid);
  void Remove(Solid& solid);
  void LetMove(Solid& solid);          // of those that don't fall, only these are walked over in each step
  void Add(btTypedConstraint& joint);  // jointed ones don't touch
  void Remove(btTypedConstraint& joint);

  void Step(float seconds, std::vector<ColliderTouch>& touches);  // adds what touches in this step

 private:
  class World;
  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_;
  btDbvtBroadphase broadphase_;
  btSequentialImpulseConstraintSolver solver_;
  std::unique_ptr<World> world_;
};
