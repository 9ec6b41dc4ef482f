// Holds this object's body at another one, as a shoulder holds an arm. Jointed bodies don't touch each other.
#pragma once

#include "engine/physics/rigid_body.h"

class BallJoint : public Component {
 public:
  BallJoint();
  ~BallJoint() override;

  Ref<RigidBody> other;
  Vec3 anchor{0};        // where it turns, in the object's space
  float coneLimit = 45;  // degrees to each side of its pose at the moment when it is switched on
  float twistLimit = 20;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Simulation;
  struct Simulated;
  std::unique_ptr<Simulated> simulated_;
};
