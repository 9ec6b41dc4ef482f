// Holds this object's body at another one while both fall, as a shoulder holds an arm. Jointed bodies don't
// touch each other.
#pragma once

#include "engine/physics/rigid_body.h"

class BallJoint : public Component {
 public:
  BallJoint();
  ~BallJoint() override;

  Ref<RigidBody> other;
  Vec3 anchor{0};        // where it turns, in the object's space
  float coneLimit = 45;  // degrees to each side of the pose that it had in its first physics step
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
