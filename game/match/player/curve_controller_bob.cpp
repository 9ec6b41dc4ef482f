/*
 * Sways an object around its resting place by reading one repeating curve at two positions, one
 * for each axis. Setup() must come first, as it stores the resting place and the length of the
 * curve.
 */
#include "game/match/player/curve_controller_bob.h"

#include "engine/time/time.h"

void kv_CurveControllerBob::Setup(const SceneObject& bobObject, float bobBaseInterval) {
  m_BobBaseInterval = bobBaseInterval;
  m_OriginalCameraPosition = bobObject.LocalPosition();
  m_Time = Bobcurve.Keys().empty() ? 0 : Bobcurve.Keys().back().time;
}

Vec3 kv_CurveControllerBob::DoHeadBob(float speed) {
  const Vec2 range = isPlatformMoving ? kPlatformBobRange : Vec2{HorizontalBobRange, VerticalBobRange};
  const Vec3 place{m_OriginalCameraPosition.x + Bobcurve.At(m_CyclePositionX) * range.x,
                   m_OriginalCameraPosition.y + Bobcurve.At(m_CyclePositionY) * range.y, 0};
  const float step = Time::FrameTime() * speed / m_BobBaseInterval;
  const auto advance = [this](float& position, float by) {
    position += by;
    // Keeps the remainder, so the sway has no jump: with a length of 2, 2.1 becomes 0.1.
    if (position > m_Time) position -= m_Time;
  };
  advance(m_CyclePositionX, step);
  advance(m_CyclePositionY, step * VerticaltoHorizontalRatio);
  return place;
}
