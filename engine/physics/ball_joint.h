// Connects this object's body to another one while both fall, as a shoulder connects an arm to its body.
// Connected bodies don't touch each other.
#pragma once

#include "engine/physics/rigid_body.h"

class BallJoint : public Component {
 public:
  BallJoint();
  ~BallJoint() override;

  Ref<RigidBody> other;
  Vec3 anchor{0};        // the point around which it turns, in the object's space
  float coneLimit = 45;  // degrees to each side of its pose in the first physics step
  float twistLimit = 20;

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class Simulation;
  struct Link;
  bool Holds(const struct Solid& solid) const;
  std::unique_ptr<Link> link_;
};
