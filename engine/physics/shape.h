// The geometry of colliders. One kind of shape serves for all of them: a box with rounded edges. A capsule is
// one whose box has shrunk to a line, a sphere one whose box is a point.
//
// Whatever is swept or compared with a shape is a line with a radius: a point, a ray, a sphere or a capsule.
#pragma once

#include "engine/base/math.h"

struct WorldShape {
  Vec3 centre{0};
  glm::mat3 axes{1};  // of the box, in the world
  Vec3 half{0};       // half the box's sizes
  float radius = 0;   // of the edges

  bool IsLine() const { return (half.x > 0) + (half.y > 0) + (half.z > 0) <= 1; }
  Vec3 HalfBounds() const;  // half the size of the box along the world's axes that encloses it
};

struct Segment {
  Vec3 start{0}, end{0};

  Segment Moved(Vec3 by) const { return {start + by, end + by}; }
};

// The way from a shape to a line.
struct Gap {
  float distance = 0;  // negative: how deep the line lies inside
  Vec3 normal{0};      // from the shape to the line
  Vec3 point{0};       // the nearest one on the shape's surface
};
Gap GapBetween(const WorldShape& shape, const Segment& line);

// Where a line with a radius meets a shape on its way. `direction` has length 1. What it touches at its
// start, to within `touching`, is met only by going deeper, at distance 0.
struct SweepHit {
  float distance = 0;
  Vec3 normal{0}, point{0};
};
std::optional<SweepHit> Sweep(const WorldShape& shape, const Segment& line, float radius, Vec3 direction,
                              float length);

std::optional<SweepHit> RayHit(const WorldShape& shape, Vec3 from, Vec3 direction, float length);

bool Overlap(const WorldShape& one, const WorldShape& other);

// The normal of the most upright face that meets at a point of the surface: the edge of a step is flat
// ground.
Vec3 GroundNormal(const WorldShape& shape, const SweepHit& hit);
