/*
 * Holds a body's speeds and the forces gathered for the next step, and has the body enter and
 * leave the simulation as it is enabled and disabled. Kinematic bodies read as motionless and
 * ignore changes of speed, forces and impulses.
 */
#include "engine/physics/rigid_body.h"

#include "engine/base/log.h"
#include "engine/physics/simulation.h"

namespace {

bool Sound(const RigidBody& body, Vec3 value) {
  if (IsFinite(value)) return true;
  Log::Warning(body.Description() + " was given a force or speed that isn't finite");
  return false;
}

}

RigidBody::RigidBody() = default;

RigidBody::~RigidBody() {
  Simulation::Shared().Leave(*this);
}

void RigidBody::WhenEnabled() {
  Simulation::Shared().Enter(*this);
}

void RigidBody::WhenDisabled() {
  Simulation::Shared().Leave(*this);
  Rest();
}

void RigidBody::Rest() {
  velocity_ = angularVelocity_ = Vec3{0};
  force_ = pointForce_ = pointForceMoment_ = Vec3{0};
}

Vec3 RigidBody::Velocity() const {
  return kinematic ? Vec3{0} : velocity_;
}

void RigidBody::SetVelocity(Vec3 velocity) {
  if (!kinematic && Sound(*this, velocity)) velocity_ = velocity;
}

Vec3 RigidBody::AngularVelocity() const {
  return kinematic ? Vec3{0} : angularVelocity_;
}

void RigidBody::SetAngularVelocity(Vec3 velocity) {
  if (!kinematic && Sound(*this, velocity)) angularVelocity_ = velocity;
}

void RigidBody::AddForce(Vec3 force) {
  if (!kinematic && Sound(*this, force)) force_ += force;
}

void RigidBody::AddForceAt(Vec3 force, Vec3 point) {
  if (kinematic || !Sound(*this, force) || !Sound(*this, point)) return;
  pointForce_ += force;
  // Moments around one fixed origin can be summed without knowing the body's centre: a force (0,
  // 10, 0) at (1, 0, 0) adds (0, 0, 10).
  pointForceMoment_ += glm::cross(point, force);
}

void RigidBody::AddImpulse(Vec3 impulse) {
  // Changes the speed at once: an impulse of 10 adds 5 to a mass of 2. The check of the mass
  // prevents a division by 0.
  if (!kinematic && mass > 0 && Sound(*this, impulse)) velocity_ += impulse / mass;
}
