#include "engine/window/world/hiding_blocks.h"

namespace {

constexpr float kHalf = 0.499f;  // of a unit box; a little less, because of rounding

}

void HidingBlocks::Add(const glm::mat4x3& pose, float nearest) {
  const glm::mat3 turn(pose);
  if (std::abs(glm::determinant(turn)) < 1e-6f) return;
  const glm::mat3 toBlock = glm::inverse(turn);
  const Vec3 eye = toBlock * (eye_ - pose[3]);
  const Vec3 away = turn * (eye - glm::clamp(eye, Vec3(-0.5f), Vec3(0.5f)));
  if (Length(away) > nearest) shades_.push_back(ShadeOf(pose, toBlock, eye));
}

// The eye is in the block's space.
HidingBlocks::Shade HidingBlocks::ShadeOf(const glm::mat4x3& pose, const glm::mat3& toBlock, Vec3 eye) {
  Shade shade;
  const auto add = [&](Vec3 point, Vec3 inwards) {  // both in the block's space
    const Vec3 normal = inwards * toBlock;
    shade.planes[shade.count++] = {normal, -glm::dot(normal, pose * Vec4(point, 1))};
  };
  const auto facesEye = [&](int axis, float side) { return side > 0 ? eye[axis] > side : eye[axis] < side; };
  for (int axis = 0; axis < 3; ++axis) {
    const int second = (axis + 1) % 3, third = (axis + 2) % 3;
    for (const float side : {-kHalf, kHalf}) {
      Vec3 face{0};
      face[axis] = side;
      if (facesEye(axis, side)) add(face, -face);
      // An edge along this axis belongs to the outline if the eye sees only one of its two faces.
      for (const float otherSide : {-kHalf, kHalf}) {
        if (facesEye(second, side) == facesEye(third, otherSide)) continue;
        Vec3 along{0}, edge{0};
        along[axis] = 1, edge[second] = side, edge[third] = otherSide;
        const Vec3 aside = glm::cross(along, edge - eye);
        add(edge, glm::dot(aside, edge) > 0 ? -aside : aside);
      }
    }
  }
  return shade;
}

bool HidingBlocks::Shade::Contains(const Bounds& bounds) const {
  return std::ranges::all_of(std::span(planes).first(count), [&](const Vec4& plane) {
    const Vec3 normal(plane);
    return glm::dot(normal, bounds.centre) + plane.w >= glm::dot(glm::abs(normal), bounds.reach);
  });
}

bool HidingBlocks::Hide(const Bounds& bounds) const {
  return std::ranges::any_of(shades_, [&](const Shade& shade) { return shade.Contains(bounds); });
}
