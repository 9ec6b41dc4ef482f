// Finds out what is completely hidden behind a wall or another large block. Its triangles would never be
// visible, but calculating them takes time.
#pragma once

#include "engine/picture/mesh.h"

class HidingBlocks {
 public:
  void Begin(Vec3 eye) { eye_ = eye, shades_.clear(); }
  // Adds a block, given by the pose of a unit box. Ignores it if it is so near that the eye could see through
  // it.
  void Add(const glm::mat4x3& pose, float nearest);
  bool Hide(const Bounds& bounds) const;

 private:
  // The space that a block hides. It begins at the block's front, and is as wide as the block's outline.
  struct Shade {
    std::array<Vec4, 9> planes{};  // normals that point inwards, and distances
    std::size_t count = 0;
    bool Contains(const Bounds& bounds) const;
  };
  static Shade ShadeOf(const glm::mat4x3& pose, const glm::mat3& toBlock, Vec3 eye);

  Vec3 eye_{0};
  std::vector<Shade> shades_;
};
