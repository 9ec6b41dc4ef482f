// Sways the weapons in the local player's hands as they move. Disabled while a platform carries the player.
#pragma once

#include "engine/base/fields.h"
#include "engine/scene/scene_object.h"

class kv_PlayerMovement;

class kv_GunBob : public Component {
 public:
  // Set by the template. Speeds are changes of the phase, in radians per physics step.
  float walkBobbingSpeed = 0.21f;  // at one metre per second
  float idleBobbingSpeed = 0.1f;
  // Metres; when standing still, a fifth of the first one.
  float bobbingAmount = 0.1f, RunbobbingAmount = 0.1f;
  float smooth = 1, RunSmooth = 5;  // how fast the hands follow
  FIELDS(kv_GunBob, walkBobbingSpeed, idleBobbingSpeed, bobbingAmount, RunbobbingAmount, smooth, RunSmooth)

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void EachPhysicsStep() override;

 private:
  Ref<kv_PlayerMovement> motor;
  Vec3 midpoint{0};
  float timer = 0;  // the current phase
  float bobbingSpeed = 0, BobbingAmount = 0, Dsmooth = 0;
  float tempWalkSpeed = 0, tempIdleSpeed = 0;
  Vec3 previousSway_{0}, sway_{0};  // local positions after the last two steps
};
