#include "game/framework/platform/math_util.h"

namespace {

bool AreClockwise(Vec3 v1, Vec3 v2) {
  return v1.z * v2.x - v1.x * v2.z > 0;
}
bool IsWithinRadius(Vec3 v, float radius) {
  return v.x * v.x + v.z * v.z <= radius * radius;
}

Vec3 EdgeAt(float heading, float radius) {
  const float angle = glm::radians(heading);
  return {std::sin(angle) * radius, 0, std::cos(angle) * radius};
}

}

float MathUtil::GetAngle(Vec2 from, Vec2 to) {
  const float angle = Angle(Vec3(from, 0), Vec3(to, 0));
  return from.x * to.y - from.y * to.x > 0 ? 360 - angle : angle;
}

float MathUtil::GetAngle(float x, float y) {
  // Slightly less than the exact factor. The angles that it is compared with were calculated with it.
  constexpr float kDegrees = 57.295f;
  const float angle = std::atan2(y, x) * kDegrees;
  return angle < 0 ? angle + 360 : angle;
}

Vec2 MathUtil::Rotate(Vec2 vector, float angle) {
  const float turn = angle / 180 * kPi;
  return {vector.x * std::cos(turn) - vector.y * std::sin(turn),
          vector.x * std::sin(turn) + vector.y * std::cos(turn)};
}

// A sector wider than 180 degrees is everything outside the opposite, narrower one. So it also contains all
// points beyond the radius.
bool MathUtil::IsInsideSector(Vec3 basePosition, Vec3 targetPosition, float baseAngle, float sectorAngle,
                              float radius) {
  if (sectorAngle > 180) {
    const float opposite = baseAngle + (baseAngle >= 180 ? -180.0f : 180.0f);
    return !IsInsideSector(basePosition, targetPosition, opposite, 360 - sectorAngle, radius);
  }
  const Vec3 start = EdgeAt(baseAngle - sectorAngle / 2, radius),
             end = EdgeAt(baseAngle + sectorAngle / 2, radius);
  const Vec3 offset = targetPosition - basePosition;
  return AreClockwise(start, offset) && !AreClockwise(end, offset) && IsWithinRadius(offset, radius);
}
