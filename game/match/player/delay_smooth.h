// Makes the view dip when the player lands, and return to its normal position.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/time/routine.h"

class kv_DelaySmooth : public Component {
 public:
  float smooth = 3;      // how fast the position returns; set by the gun
  float amount = 0.02f;  // set by the gun, but has no effect
  float m_time = 0.2f;   // how long it dips, in seconds
  float m_ReturnSpeed = 5;
  float SliderAmount = 12, DownAmount = 13;  // maximum angles, in degrees

  void OnFall(float amount);
  void OnSmallImpact();

 protected:
  void WhenEnabled() override;
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Routine FallEffect();
  Vec3 def{0};
  Quat DefaultRot = kNoTurn;
};
