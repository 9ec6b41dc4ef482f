#include "engine/physics/surface.h"

namespace {

constexpr std::uint32_t kFew = 4;  // triangles that are tested one by one
constexpr float kMargin = 1e-4f;   // metres around each box, because of rounding

}

Surface::Surface(const std::vector<Vec3>& points, const std::vector<std::uint32_t>& triangles) {
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 corner = points[triangles[i]];
    triangles_.push_back({corner, points[triangles[i + 1]] - corner, points[triangles[i + 2]] - corner});
  }
  Divide(0, static_cast<std::uint32_t>(triangles_.size()));
}

// Adds a box around these triangles, then the boxes of its two halves.
void Surface::Divide(std::uint32_t first, std::uint32_t count) {
  const std::size_t place = boxes_.size();
  Box box{.first = first, .count = count};
  const auto begin = triangles_.begin() + first, end = begin + count;
  for (auto each = begin; each != end; ++each) {
    for (const Vec3 point : {each->corner, each->corner + each->one, each->corner + each->other})
      box.low = glm::min(box.low, point), box.high = glm::max(box.high, point);
  }
  box.low -= kMargin, box.high += kMargin;
  boxes_.push_back(box);
  if (count > kFew) {
    const Vec3 size = box.high - box.low;
    const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    const auto middle = [axis](const Triangle& triangle) {
      return 3 * triangle.corner[axis] + triangle.one[axis] + triangle.other[axis];
    };
    const std::uint32_t half = count / 2;
    std::nth_element(begin, begin + half, end,
                     [&](const Triangle& a, const Triangle& b) { return middle(a) < middle(b); });
    boxes_[place].count = 0;
    Divide(first, half);
    Divide(first + half, count - half);
  }
  boxes_[place].next = static_cast<std::uint32_t>(boxes_.size());
}

std::optional<Surface::Hit> Surface::Ray(Vec3 from, Vec3 way, float least, float most) const {
  const Vec3 inverse = 1.0f / way;
  std::optional<Hit> nearest;
  for (std::size_t i = 0; i < boxes_.size();) {
    const Box& box = boxes_[i];
    const Vec3 one = (box.low - from) * inverse, other = (box.high - from) * inverse;
    float enters = least, leaves = most;
    for (int axis = 0; axis < 3; ++axis) {
      enters = std::max(enters, std::min(one[axis], other[axis]));
      leaves = std::min(leaves, std::max(one[axis], other[axis]));
    }
    if (enters > leaves) {
      i = box.next;
      continue;
    }
    ++i;
    for (std::uint32_t k = box.first; k < box.first + box.count; ++k) {
      const Triangle& triangle = triangles_[k];
      const Vec3 normal = glm::cross(triangle.one, triangle.other);
      const float approach = -glm::dot(way, normal);
      if (!(approach > 0)) continue;
      const Vec3 start = from - triangle.corner;
      const float height = glm::dot(start, normal);
      if (height < least * approach || height > most * approach) continue;
      const Vec3 across = glm::cross(start, way);
      const float u = glm::dot(triangle.other, across), v = -glm::dot(triangle.one, across);
      if (u < 0 || v < 0 || u + v > approach) continue;
      most = height / approach;
      nearest = Hit{most, normal};
    }
  }
  return nearest;
}
