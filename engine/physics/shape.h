// The geometry of colliders. They all use the same kind of shape: a box with rounded edges. For a capsule,
// the box has shrunk to a line, and for a sphere, to a point.
//
// The functions below compare shapes with a line that has a radius. It can stand for a point, a ray, a sphere
// or a capsule.
#pragma once

#include "engine/physics/surface.h"

struct WorldShape {
  Vec3 centre{0};
  glm::mat3 axes{1};  // the axes of the box, in world space
  Vec3 half{0};       // half the box's sizes
  float radius = 0;   // radius of the rounded edges
  // If set, SurfaceHit() tests rays against these triangles instead. They turn with the axes.
  const Surface* surface = nullptr;
  Vec3 surfaceAt{0}, surfaceScale{1};

  bool IsLine() const { return (half.x > 0) + (half.y > 0) + (half.z > 0) <= 1; }
  Vec3 HalfBounds() const;  // half the size of its bounding box in world space, surface included
};

struct Segment {
  Vec3 start{0}, end{0};

  Segment Moved(Vec3 by) const { return {start + by, end + by}; }
};

// The shortest connection between a shape and a line.
struct Gap {
  float distance = 0;  // negative: how deep the line is inside the shape
  Vec3 normal{0};      // from the shape to the line
  Vec3 point{0};       // the nearest point on the surface of the shape
};
Gap GapBetween(const WorldShape& shape, const Segment& line);

// Where a moving line with a radius hits a shape. `direction` must have length 1. If the line already touches
// the shape at the start, it only hits it by moving deeper, at distance 0.
struct SweepHit {
  float distance = 0;
  Vec3 normal{0}, point{0};
};
std::optional<SweepHit> Sweep(const WorldShape& shape, const Segment& line, float radius, Vec3 direction,
                              float length);

std::optional<SweepHit> RayHit(const WorldShape& shape, Vec3 from, Vec3 direction, float length);

// As RayHit(), for a shape with a surface.
std::optional<SweepHit> SurfaceHit(const WorldShape& shape, Vec3 from, Vec3 direction, float length);

bool Overlap(const WorldShape& one, const WorldShape& other);

// Returns the normal of the most upright face at this point of the surface. This way, the edge of a step
// counts as flat ground.
Vec3 GroundNormal(const WorldShape& shape, const SweepHit& hit);
