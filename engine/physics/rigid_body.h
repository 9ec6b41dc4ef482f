// Lets an object and the colliders on and below it fall, fly and be pushed.
#pragma once

#include "engine/base/watched.h"
#include "engine/scene/scene_object.h"

class RigidBody : public Component {
 public:
  RigidBody();
  ~RigidBody() override;

  // Moved by code alone. Turned off, it starts at its present pose and at rest.
  Watched<bool> kinematic = false;
  float mass = 1;
  bool freezeRotation = false;
  float friction = 0.6f;        // 0 slides for ever; a level's ground has 0.6 and halves what is more
  float rollingFriction = 0;    // the same for balls that roll, which friction doesn't stop
  float sleepThreshold = 0.1f;  // metres a second; slower ones fall asleep, at 0 never

  Vec3 Velocity() const;
  void SetVelocity(Vec3 velocity);
  Vec3 AngularVelocity() const;  // about each world axis, radians a second
  void SetAngularVelocity(Vec3 velocity);

  // Forces act in the next physics step only. Kinematic bodies ignore them all.
  void AddForce(Vec3 force);
  void AddForceAt(Vec3 force, Vec3 point);
  void AddImpulse(Vec3 impulse);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Simulation;
  void Rest();  // without speed, and without the forces that were to come
  Vec3 velocity_{0}, angularVelocity_{0};
  Vec3 force_{0};                             // for the next step
  Vec3 pointForce_{0}, pointForceMoment_{0};  // of forces at points; the moment is about the world's origin
  bool jointed_ = false;                      // by a joint, now or before
  struct Solid* solid_ = nullptr;             // what falls for it in the simulation, while it isn't kinematic
};
