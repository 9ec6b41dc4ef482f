#include "engine/window/world/hiding_blocks.h"

namespace {

constexpr float kHalf = 0.499f;  // of a unit box; a little less, because of rounding
constexpr float kLimbs = 0.25f;  // metres; the limbs of moving figures can leave their bounds

}

void HidingBlocks::Add(const glm::mat4x3& pose, float nearest) {
  const glm::mat3 turn(pose);
  if (std::abs(glm::determinant(turn)) < 1e-6f) return;
  const glm::mat3 toBlock = glm::inverse(turn);
  const Vec3 eye = toBlock * (eye_ - pose[3]);
  const Vec3 away = turn * (eye - glm::clamp(eye, Vec3(-0.5f), Vec3(0.5f)));
  if (Length(away) > nearest) blocks_.push_back({toBlock, pose[3], eye});
}

// Whether the line from the eye to a place passes through the block.
bool HidingBlocks::Block::IsBefore(Vec3 place) const {
  const Vec3 way = toBlock * (place - centre) - eye;
  float from = 0, to = 1;
  for (int axis = 0; axis < 3; ++axis) {
    if (std::abs(way[axis]) < 1e-6f) {
      if (std::abs(eye[axis]) > kHalf) return false;
      continue;
    }
    const float one = (-kHalf - eye[axis]) / way[axis], other = (kHalf - eye[axis]) / way[axis];
    from = std::max(from, std::min(one, other)), to = std::min(to, std::max(one, other));
  }
  return from <= to;
}

// The space behind a block is convex, so it contains the bounds if it contains their corners.
bool HidingBlocks::Hide(const Bounds& bounds) const {
  const auto corners = Bounds{bounds.centre, bounds.reach + kLimbs}.Corners();
  return std::ranges::any_of(blocks_, [&](const Block& block) {
    return std::ranges::all_of(corners, [&](Vec3 corner) { return block.IsBefore(corner); });
  });
}
