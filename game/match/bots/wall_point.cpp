/*
 * Finds the climbing place closest to a position by comparing all that still exist; the first wins
 * a tie.
 */
#include "game/match/bots/wall_point.h"

SceneObject* WallPoint::GetNearestPoint(Vec3 from) const {
  SceneObject* nearest = nullptr;
  float shortest = kInfinity;
  for (const Ref<SceneObject>& point : _points) {
    if (!point) continue;
    const float distance = Distance(point->Position(), from);
    if (distance < shortest) nearest = point.Get(), shortest = distance;
  }
  return nearest;
}
