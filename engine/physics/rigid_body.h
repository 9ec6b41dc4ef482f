// Lets an object fall, fly and be pushed, together with all colliders on it and below it.
#pragma once

#include "engine/base/watched.h"
#include "engine/scene/scene_object.h"

class RigidBody : public Component {
 public:
  RigidBody();
  ~RigidBody() override;

  // Only code moves it. When this is set to false, it starts from its current pose, at rest.
  Watched<bool> kinematic = false;
  float mass = 1;
  bool freezeRotation = false;
  // 0 slides forever; multiplied by the friction of what it touches, such as 0.6 for level blocks.
  float friction = 0.6f;
  float rollingFriction = 0;    // slows down rolling balls, which `friction` doesn't
  float sleepThreshold = 0.1f;  // metres per second; slower bodies fall asleep; 0: never

  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);
  Vec3 AngularVelocity() const;  // around each world axis, in radians per second
  void SetAngularVelocity(Vec3 velocity);

  // Forces only act during the next physics step. Kinematic bodies ignore them.
  void AddForce(Vec3 force);
  void AddForceAt(Vec3 force, Vec3 point);
  void AddImpulse(Vec3 impulse);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Simulation;
  void Rest();  // removes its speed and pending forces
  Vec3 velocity_{0}, angularVelocity_{0};
  Vec3 force_{0};  // for the next step
  // The sum of forces at points; the moment is around the world's origin.
  Vec3 pointForce_{0}, pointForceMoment_{0};
  bool jointed_ = false;           // has or had a joint
  struct Solid* solid_ = nullptr;  // its part in the simulation, while it isn't kinematic
};
