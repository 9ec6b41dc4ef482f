// The view dips when the player lands, and comes back to rest.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/time/routine.h"

class kv_DelaySmooth : public Component {
 public:
  float smooth = 3;      // how fast the place comes back; the gun sets it
  float amount = 0.02f;  // set by the gun, too
  float m_time = 0.2f;   // seconds of a dip
  float m_ReturnSpeed = 5;
  float SliderAmount = 12, DownAmount = 13;  // degrees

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
