// Sways the weapons in the own hands while their player moves. Switched off while a platform carries him.
#pragma once

#include "engine/base/fields.h"
#include "engine/scene/scene_object.h"

class kv_PlayerMovement;

class kv_GunBob : public Component {
 public:
  // Set by the template. Speeds are the phase's, in radians for each physics step.
  float walkBobbingSpeed = 0.21f;  // at one metre a second
  float idleBobbingSpeed = 0.1f;
  float bobbingAmount = 0.1f, RunbobbingAmount = 0.1f;  // metres; a fifth of the first while he stands
  float smooth = 1, RunSmooth = 5;                      // how fast the hands follow
  FIELDS(kv_GunBob, walkBobbingSpeed, idleBobbingSpeed, bobbingAmount, RunbobbingAmount, smooth, RunSmooth)

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void EachPhysicsStep() override;

 private:
  Ref<kv_PlayerMovement> motor;
  Vec3 midpoint{0};
  float timer = 0;  // the phase
  float bobbingSpeed = 0, BobbingAmount = 0, Dsmooth = 0;
  float tempWalkSpeed = 0, tempIdleSpeed = 0;
};
