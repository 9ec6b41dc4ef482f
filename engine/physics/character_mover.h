// An upright capsule that walks: it slides along walls, climbs steps and follows the ground.
#pragma once

#include "engine/physics/colliders.h"

class CharacterMover : public Collider {
 public:
  Watched<float> height = 1.8f, radius = 0.4f;  // metres, regardless of the object's scale
  // In degrees and metres. Steeper ground can't be climbed, but it still supports the character.
  float slopeLimit = 45, stepHeight = 0.3f;

  // Returns whether it stands on the ground. If it already does and is moved downwards, it follows ground
  // that drops by up to one step. While disabled, or if no time has passed, it doesn't move and returns the
  // last result.
  bool Move(Vec3 displacement);
  void SimpleMove(Vec3 velocity);  // uses only the horizontal part, and adds gravity
  // The velocity that the last move achieved, minus a tiny amount. On the ground, it is only the horizontal
  // speed, which slopes and steps don't change.
  Vec3 Velocity() const { return velocity_; }

 private:
  Vec3 Sizes() const override;
  WorldShape Shape() const override;

  Vec3 velocity_{0};
  bool grounded_ = false;
  float fallSpeed_ = 0;  // used by SimpleMove
};
