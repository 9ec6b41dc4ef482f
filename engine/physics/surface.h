// Triangles that rays hit instead of a collider's box.
#pragma once

#include "engine/base/math.h"

class Surface {
 public:
  // Three places in `points` for each triangle; their cross product points outwards.
  Surface(const std::vector<Vec3>& points, const std::vector<std::uint32_t>& triangles);

  struct Hit {
    float distance = 0;  // in lengths of `way`
    Vec3 normal{0};      // not normalised
  };
  // The nearest triangle whose outer side is hit, at or beyond `least`.
  std::optional<Hit> Ray(Vec3 from, Vec3 way, float least, float most) const;

  Vec3 Low() const { return low_; }
  Vec3 High() const { return high_; }

 private:
  struct Triangle {
    Vec3 corner, one, other;  // two sides, from the corner
  };
  std::vector<Triangle> triangles_;
  Vec3 low_{kInfinity}, high_{-kInfinity};
};
