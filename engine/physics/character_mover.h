// An upright capsule that walks: it slides along walls, climbs steps and follows the ground.
#pragma once

#include "engine/physics/colliders.h"

class CharacterMover : public Collider {
 public:
  Watched<float> height = 1.8f, radius = 0.4f;  // metres, whatever the object's scale
  float slopeLimit = 45, stepHeight = 0.3f;     // steeper ground isn't climbed, yet counts as ground

  // True: it stands on ground. A standing one that is asked downwards follows ground that drops by up to a
  // step. In a frame of length 0, and while it is switched off, nothing moves and the last answers stand.
  bool Move(Vec3 displacement);
  void SimpleMove(Vec3 velocity);  // its horizontal part, with a fall of its own
  // What the last move achieved, a hair less. On the ground it is the horizontal speed alone: slopes and
  // steps neither add to it nor slow it.
  Vec3 Velocity() const { return velocity_; }

 private:
  Vec3 Sizes() const override;
  WorldShape Shape() const override;

  Vec3 velocity_{0};
  bool grounded_ = false;
  float fallSpeed_ = 0;  // of SimpleMove
};
