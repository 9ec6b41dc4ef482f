// Starts the physics. Its steps run in Phase::Physics: first, bodies move, then components are notified of
// triggers and touches.
#pragma once

#include "engine/physics/colliders.h"

void StartPhysics();  // called by StartWorld()

namespace Physics {

Vec3 Gravity();  // (0, -9.81, 0)

// Bodies move in steps, 50 per second. To make them move evenly at any frame rate, they are drawn between
// their last two positions. The game's rules always use the last one.
float StepShare();                          // where between the two: 0 is the older position, 1 the last one
Vec3 DrawnPosition(const RigidBody& body);  // for cameras that follow it

// Moves all falling objects to where they are drawn, for as long as it exists.
class BetweenSteps {
 public:
  BetweenSteps();
  ~BetweenSteps();
  BetweenSteps(const BetweenSteps&) = delete;
  BetweenSteps& operator=(const BetweenSteps&) = delete;
};

}
