// The library's world with two additional rules: each step checks again which colliders may touch, and fast
// bodies are swept along their path, so that none flies through a wall.
#pragma once

#include "engine/physics/solid.h"

// Two colliders that touch in the current step.
struct ColliderTouch {
  Collider *one = nullptr, *other = nullptr;
  Vec3 onOne{0}, onOther{0};  // the points on their surfaces
  Vec3 normal{0};             // from `other` to `one`
};

class FallingWorld {
 public:
  FallingWorld();
  ~FallingWorld();

  void Add(Solid& solid);
  void Remove(Solid& solid);
  void LetMove(Solid& solid);  // tells the world that code moves this solid, so that each step updates it
  void Add(btTypedConstraint& joint);  // connected bodies don't touch
  void Remove(btTypedConstraint& joint);

  void Step(float seconds, std::vector<ColliderTouch>& touches);  // adds all touches of this step

 private:
  class World;
  btDefaultCollisionConfiguration configuration_;
  btCollisionDispatcher dispatcher_;
  btDbvtBroadphase broadphase_;
  btSequentialImpulseConstraintSolver solver_;
  std::unique_ptr<World> world_;
};
