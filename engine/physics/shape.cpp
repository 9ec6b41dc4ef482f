#include "engine/physics/shape.h"

namespace {

constexpr float kContact = 2e-5f;  // metres; a sweep that comes this close has arrived
// A line that approaches a surface less than this share of its way moves along it.
constexpr float kGliding = 1e-4f;
constexpr int kSweepSteps = 48;       // most sweeps need two or three
constexpr float kSameCorner = 2e-3f;  // metres; faces this close to the point meet there
constexpr float kAtStart = 1e-3f;     // metres; rays don't hit surfaces this close to their start

// Returns where a line is nearest to a box around the origin, as a share of its length. The squared distance
// is convex along the line, and its slope is linear between the planes of the box's sides.
float NearestShare(Vec3 start, Vec3 along, Vec3 half) {
  const auto slopeAt = [&](float share) {
    const Vec3 place = start + along * share;
    return glm::dot(along, place - glm::clamp(place, -half, half));
  };
  float low = 0, high = 1, lowSlope = slopeAt(0), highSlope = slopeAt(1);
  if (lowSlope >= 0) return 0;
  if (highSlope <= 0) return 1;
  for (int axis = 0; axis < 3; ++axis) {
    if (along[axis] == 0) continue;
    for (const float side : {-half[axis], half[axis]}) {
      const float share = (side - start[axis]) / along[axis];
      if (share <= low || share >= high) continue;
      const float slope = slopeAt(share);
      (slope < 0 ? low : high) = share;
      (slope < 0 ? lowSlope : highSlope) = slope;
    }
  }
  return low - (high - low) * lowSlope / (highSlope - lowSlope);
}

// The shortest way out of the box for a line inside it, in the box's space.
struct WayOut {
  Vec3 normal{0};
  float depth = kInfinity;

  void Consider(Vec3 direction, float length) {
    if (length < depth) normal = direction, depth = length;
  }
};
WayOut ShortestWayOut(Vec3 start, Vec3 end, Vec3 half) {
  WayOut out;
  for (int axis = 0; axis < 3; ++axis) {
    Vec3 side{0};
    side[axis] = 1;
    out.Consider(side, half[axis] - std::min(start[axis], end[axis]));
    out.Consider(-side, half[axis] + std::max(start[axis], end[axis]));
  }
  for (int axis = 0; axis < 3; ++axis) {  // the line can also leave the box past one of its edges
    Vec3 edge{0};
    edge[axis] = 1;
    const Vec3 across = glm::cross(edge, end - start);
    const float length = glm::length(across);
    if (length < 1e-5f) continue;
    const Vec3 direction = across / length;
    const float place = glm::dot(direction, start);
    out.Consider(place < 0 ? -direction : direction, glm::dot(glm::abs(direction), half) - std::abs(place));
  }
  return out;
}

Segment CoreOf(const WorldShape& shape) {
  const Vec3 reach = shape.axes * shape.half;
  return {shape.centre - reach, shape.centre + reach};
}

bool BoxesOverlap(const WorldShape& one, const WorldShape& other) {
  const Vec3 between = other.centre - one.centre;
  const auto apart = [&](Vec3 axis) {
    const float reach =
        glm::dot(glm::abs(axis * one.axes), one.half) + glm::dot(glm::abs(axis * other.axes), other.half);
    return std::abs(glm::dot(axis, between)) > reach + 1e-6f;
  };
  for (int i = 0; i < 3; ++i) {
    if (apart(one.axes[i]) || apart(other.axes[i])) return false;
  }
  for (int i = 0; i < 3; ++i) {
    for (int j = 0; j < 3; ++j) {
      if (apart(glm::cross(one.axes[i], other.axes[j]))) return false;
    }
  }
  return true;
}

std::optional<SweepHit> BoxRay(const WorldShape& box, Vec3 from, Vec3 direction, float length) {
  const Vec3 start = (from - box.centre) * box.axes, along = direction * box.axes;
  const Vec3 outside = glm::max(glm::abs(start) - box.half, Vec3{0});
  if (glm::dot(outside, outside) <= kAtStart * kAtStart) return {};
  float enters = -kInfinity, leaves = length;
  int side = 0;
  for (int axis = 0; axis < 3; ++axis) {
    if (along[axis] == 0) {
      if (outside[axis] > 0) return {};
      continue;
    }
    const float low = (-box.half[axis] - start[axis]) / along[axis],
                high = (box.half[axis] - start[axis]) / along[axis];
    if (std::min(low, high) > enters) enters = std::min(low, high), side = axis;
    leaves = std::min(leaves, std::max(low, high));
  }
  if (enters < 0 || enters > leaves) return {};
  const Vec3 normal = along[side] > 0 ? -box.axes[side] : box.axes[side];
  return SweepHit{enters, normal, from + direction * enters};
}

}

Vec3 WorldShape::HalfBounds() const {
  const auto around = [this](Vec3 reach) {
    return glm::abs(axes[0]) * reach.x + glm::abs(axes[1]) * reach.y + glm::abs(axes[2]) * reach.z;
  };
  const Vec3 bounds = around(half) + radius;
  if (!surface) return bounds;
  const Vec3 middle = (surface->Low() + surface->High()) * 0.5f * surfaceScale;
  const Vec3 reach = (surface->High() - surface->Low()) * 0.5f * surfaceScale;
  return glm::max(bounds, glm::abs(surfaceAt + axes * middle - centre) + around(reach));
}

Gap GapBetween(const WorldShape& shape, const Segment& line) {
  const Vec3 start = (line.start - shape.centre) * shape.axes, end = (line.end - shape.centre) * shape.axes;
  const Vec3 nearest = start + (end - start) * NearestShare(start, end - start, shape.half);
  const Vec3 onCore = glm::clamp(nearest, -shape.half, shape.half);
  const float distance = glm::length(nearest - onCore);
  Gap gap;
  Vec3 point;
  if (distance > 1e-6f) {
    gap.normal = (nearest - onCore) / distance;
    gap.distance = distance - shape.radius;
    point = onCore + gap.normal * shape.radius;
  } else {
    const WayOut out = ShortestWayOut(start, end, shape.half);
    const float lean = glm::dot(out.normal, end - start);
    const Vec3 deepest = std::abs(lean) < 1e-5f ? nearest : lean > 0 ? start : end;
    gap.normal = out.normal;
    gap.distance = -out.depth - shape.radius;
    point = deepest - out.normal * gap.distance;
  }
  gap.normal = shape.axes * gap.normal;
  gap.point = shape.centre + shape.axes * point;
  return gap;
}

// The whole shape is behind the plane through its nearest point, so the line can safely move up to that
// plane.
std::optional<SweepHit> Sweep(const WorldShape& shape, const Segment& line, float radius, Vec3 direction,
                              float length) {
  float way = 0;
  for (int step = 0; step < kSweepSteps; ++step) {
    const Gap gap = GapBetween(shape, line.Moved(direction * way));
    const float left = gap.distance - radius, approach = -glm::dot(direction, gap.normal);
    if (approach <= kGliding) return {};
    if (left <= kContact) return SweepHit{way, gap.normal, gap.point};
    way += left / approach;
    if (way > length) return {};
  }
  return {};  // it only just passes the shape
}

std::optional<SweepHit> RayHit(const WorldShape& shape, Vec3 from, Vec3 direction, float length) {
  if (shape.radius == 0) return BoxRay(shape, from, direction, length);
  const Segment start{from, from};
  if (GapBetween(shape, start).distance <= kAtStart) return {};
  return Sweep(shape, start, 0, direction, length);
}

std::optional<SweepHit> SurfaceHit(const WorldShape& shape, Vec3 from, Vec3 direction, float length) {
  const Vec3 start = (from - shape.surfaceAt) * shape.axes / shape.surfaceScale;
  const Vec3 way = direction * shape.axes / shape.surfaceScale;
  const auto hit = shape.surface->Ray(start, way, kAtStart, length);
  if (!hit) return {};
  const Vec3 normal = Normalize(shape.axes * (hit->normal / shape.surfaceScale));
  return SweepHit{hit->distance, normal, from + direction * hit->distance};
}

bool Overlap(const WorldShape& one, const WorldShape& other) {
  if (other.IsLine()) return GapBetween(one, CoreOf(other)).distance <= other.radius;
  if (one.IsLine()) return GapBetween(other, CoreOf(one)).distance <= one.radius;
  return BoxesOverlap(one, other);
}

Vec3 GroundNormal(const WorldShape& shape, const SweepHit& hit) {
  if (shape.radius > 0) return hit.normal;
  const Vec3 place = (hit.point - shape.centre) * shape.axes;
  Vec3 best = hit.normal;
  for (int axis = 0; axis < 3; ++axis) {
    if (shape.half[axis] - std::abs(place[axis]) > kSameCorner) continue;
    const Vec3 face = place[axis] < 0 ? -shape.axes[axis] : shape.axes[axis];
    if (face.y > best.y) best = face;
  }
  return best;
}
