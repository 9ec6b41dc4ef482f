/*
 * Advances a share of the path each frame and places the object at the matching point. Lengths are
 * measured anew each time, so the points may move.
 */
#include "engine/level/path_follower.h"

#include "engine/time/time.h"

void PathFollower::EachFrame() {
  if (!path || path->Children().empty()) return;
  progress += speed * Time::FrameTime();
  // A loop jumps from the last point to the first; no piece joins them.
  progress = loop ? Repeat(progress, 1) : Clamp01(progress);
  SceneObject& moved = carried ? *carried : Owner();
  moved.SetPosition(At(progress));
}

// `share` is a share of the path's length, not of its points, so that the speed is constant.
Vec3 PathFollower::At(float share) const {
  const std::vector<SceneObject*>& points = path->Children();
  const auto piece = [&](std::size_t i) {
    return Distance(points[i - 1]->Position(), points[i]->Position());
  };
  float length = 0;
  for (std::size_t i = 1; i < points.size(); ++i) length += piece(i);
  // With pieces of 3 m and 1 m, a share of 0.5 leaves 2 m, two thirds along the first piece.
  float left = share * length;
  for (std::size_t i = 1; i < points.size(); ++i) {
    if (left <= piece(i)) {
      return piece(i) > 0 ? Lerp(points[i - 1]->Position(), points[i]->Position(), left / piece(i))
                          : points[i]->Position();
    }
    left -= piece(i);
  }
  // Reached with a single point, or when rounding leaves a tiny rest.
  return points.back()->Position();
}
