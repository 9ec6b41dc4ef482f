/*
 * Registers the work of each physics step with the frame, and passes the other calls on to the
 * simulation and the frame clock.
 */
#include "engine/physics/physics.h"

#include "engine/physics/simulation.h"
#include "engine/physics/world_events.h"
#include "engine/scene/frame.h"
#include "engine/time/frame_clock.h"

void StartPhysics() {
  Frame::At(Phase::Physics, [touches = std::vector<ColliderTouch>(), events = WorldEvents()]() mutable {
    // Step() only appends, so touches of the previous step must go first. The vector lives in the
    // callback and keeps its memory.
    touches.clear();
    Simulation::Shared().Step(Frame::kPhysicsStep, touches);
    events.Collect(touches);
    events.Tell();
  });
}

float Physics::StepShare() {
  return FrameClock::StepShare();
}

Vec3 Physics::DrawnPosition(const RigidBody& body) {
  return Simulation::DrawnPosition(body);
}

Physics::BetweenSteps::BetweenSteps() {
  Simulation::Shared().ShowBetweenSteps();
}
Physics::BetweenSteps::~BetweenSteps() {
  Simulation::Shared().ShowLastStep();
}

Vec3 Physics::Gravity() {
  return {0, -9.81f, 0};
}
