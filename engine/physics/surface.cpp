#include "engine/physics/surface.h"

Surface::Surface(const std::vector<Vec3>& points, const std::vector<std::uint32_t>& triangles) {
  for (const Vec3 point : points) low_ = glm::min(low_, point), high_ = glm::max(high_, point);
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 corner = points[triangles[i]];
    triangles_.push_back({corner, points[triangles[i + 1]] - corner, points[triangles[i + 2]] - corner});
  }
}

std::optional<Surface::Hit> Surface::Ray(Vec3 from, Vec3 way, float least, float most) const {
  std::optional<Hit> nearest;
  for (const Triangle& triangle : triangles_) {
    const Vec3 normal = glm::cross(triangle.one, triangle.other);
    const float approach = -glm::dot(way, normal);
    if (!(approach > 0)) continue;
    const Vec3 start = from - triangle.corner;
    const float height = glm::dot(start, normal);
    if (height < least * approach || height > most * approach) continue;
    const Vec3 across = glm::cross(start, way);
    const float one = glm::dot(triangle.other, across), other = -glm::dot(triangle.one, across);
    if (one < 0 || other < 0 || one + other > approach) continue;
    most = height / approach;
    nearest = Hit{most, normal};
  }
  return nearest;
}
