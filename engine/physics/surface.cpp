#include "engine/physics/surface.h"

namespace {

constexpr std::uint32_t kFew = 4;  // triangles that are tested one by one
constexpr float kMargin = 1e-4f;   // metres around each box, because of rounding
// Triangles are larger by this share of their sides. Otherwise, a ray to the edge between two could miss
// both.
constexpr float kSeam = 1e-4f;

}

Surface::Surface(const std::vector<Vec3>& points, const std::vector<std::uint32_t>& triangles) {
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 corner = points[triangles[i]];
    triangles_.push_back({corner, points[triangles[i + 1]] - corner, points[triangles[i + 2]] - corner});
  }
  AddBoxes(0, static_cast<std::uint32_t>(triangles_.size()));
}

// Adds a box around these triangles, then the boxes of its two halves.
void Surface::AddBoxes(std::uint32_t first, std::uint32_t count) {
  const std::size_t index = boxes_.size();
  Box& box = boxes_.emplace_back();
  const auto begin = triangles_.begin() + first, end = begin + count;
  for (auto each = begin; each != end; ++each) {
    for (const Vec3 point : {each->corner, each->corner + each->one, each->corner + each->other})
      box.low = glm::min(box.low, point), box.high = glm::max(box.high, point);
  }
  box.low -= kMargin, box.high += kMargin;
  if (count <= kFew) {
    box.first = first, box.count = count;
  } else {
    const Vec3 size = box.high - box.low;
    const int longest = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
    const auto middle = [longest](const Triangle& triangle) {
      return 3 * triangle.corner[longest] + triangle.one[longest] + triangle.other[longest];
    };
    const std::uint32_t half = count / 2;
    std::nth_element(begin, begin + half, end,
                     [&](const Triangle& a, const Triangle& b) { return middle(a) < middle(b); });
    AddBoxes(first, half);
    AddBoxes(first + half, count - half);
  }
  boxes_[index].next = static_cast<std::uint32_t>(boxes_.size());
}

std::optional<Surface::Hit> Surface::Ray(Vec3 from, Vec3 way, float least, float most) const {
  const Vec3 inverseWay = 1.0f / way;
  std::optional<Hit> nearest;
  for (std::size_t i = 0; i < boxes_.size();) {
    const Box& box = boxes_[i];
    if (!box.Meets(from, inverseWay, least, most)) {
      i = box.next;
      continue;
    }
    for (std::uint32_t k = box.first; k < box.first + box.count; ++k) {
      if (const auto hit = triangles_[k].Ray(from, way, least, most)) nearest = hit, most = hit->distance;
    }
    ++i;
  }
  return nearest;
}

bool Surface::Box::Meets(Vec3 from, Vec3 inverseWay, float least, float most) const {
  const Vec3 one = (low - from) * inverseWay, other = (high - from) * inverseWay;
  for (int axis = 0; axis < 3; ++axis) {
    least = std::max(least, std::min(one[axis], other[axis]));
    most = std::min(most, std::max(one[axis], other[axis]));
  }
  return least <= most;
}

std::optional<Surface::Hit> Surface::Triangle::Ray(Vec3 from, Vec3 way, float least, float most) const {
  const Vec3 normal = glm::cross(one, other);
  const float approach = -glm::dot(way, normal);
  if (!(approach > 0)) return {};  // from behind, or along it
  const Vec3 start = from - corner;
  const float height = glm::dot(start, normal);
  if (height < least * approach || height > most * approach) return {};
  // Where the ray meets the triangle's plane, as shares of the two sides. Multiplied by `approach`, because a
  // division here would slow down all rays.
  const Vec3 across = glm::cross(start, way);
  const float alongOne = glm::dot(other, across), alongOther = -glm::dot(one, across);
  const float seam = kSeam * approach;
  if (!(alongOne >= -seam && alongOther >= -seam && alongOne + alongOther <= approach + seam)) return {};
  return Hit{height / approach, normal};
}
