// Calculates how the head sways with each step.
#pragma once

#include "engine/base/curve.h"
#include "engine/scene/scene_object.h"

class kv_CurveControllerBob {
 public:
  float HorizontalBobRange = 0.33f, VerticalBobRange = 0.33f;       // metres to each side
  Curve Bobcurve{{{0, 0}, {0.5f, 1}, {1, 0}, {1.5f, -1}, {2, 0}}};  // one complete cycle
  float VerticaltoHorizontalRatio = 1;
  static constexpr Vec2 kPlatformBobRange{0.01f, 0.005f};

  void Setup(const SceneObject& bobObject, float bobBaseInterval);
  Vec3 DoHeadBob(float speed);  // returns the object's new local position
  void BobPlatformMove(bool state) { isPlatformMoving = state; }

 private:
  float m_CyclePositionX = 0, m_CyclePositionY = 0;
  float m_BobBaseInterval = 1, m_Time = 2;
  Vec3 m_OriginalCameraPosition{0};
  bool isPlatformMoving = false;  // reduces the swaying
};
