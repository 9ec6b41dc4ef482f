// Triangles that rays hit instead of a collider's box.
#pragma once

#include "engine/base/math.h"

class Surface {
 public:
  // Three indices of points for each triangle. Their cross product points outwards.
  Surface(const std::vector<Vec3>& points, const std::vector<std::uint32_t>& triangles);

  struct Hit {
    float distance = 0;  // in lengths of `way`
    Vec3 normal{0};      // not normalised
  };
  // Returns the nearest hit between the distances `least` and `most`. Rays pass through triangles from
  // behind.
  std::optional<Hit> Ray(Vec3 from, Vec3 way, float least, float most) const;

  Vec3 Low() const { return boxes_.front().low; }
  Vec3 High() const { return boxes_.front().high; }

 private:
  struct Triangle {
    Vec3 corner, one, other;  // two sides, from the corner

    std::optional<Hit> Ray(Vec3 from, Vec3 way, float least, float most) const;
  };
  // A tree of boxes, so that a ray skips most triangles. Each box is followed by the boxes in it.
  struct Box {
    Vec3 low{kInfinity}, high{-kInfinity};
    std::uint32_t next = 0;              // index of the first box that isn't in this one
    std::uint32_t first = 0, count = 0;  // its triangles, if there are no boxes in it

    bool Meets(Vec3 from, Vec3 inverseWay, float least, float most) const;
  };
  void AddBoxes(std::uint32_t first, std::uint32_t count);

  std::vector<Triangle> triangles_;
  std::vector<Box> boxes_;
};
