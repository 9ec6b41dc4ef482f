// Finds out what is completely hidden behind a wall or another large block. Its triangles would never be
// visible, but calculating them takes time.
#pragma once

#include "engine/picture/mesh.h"

class HidingBlocks {
 public:
  void Begin(Vec3 eye) { eye_ = eye, blocks_.clear(); }
  // Adds a block, given by the pose of a unit box. Ignores it if it is so near that the eye could see through
  // it.
  void Add(const glm::mat4x3& pose, float nearest);
  bool Hide(const Bounds& bounds) const;

 private:
  struct Block {
    glm::mat3 toBlock;
    Vec3 centre, eye;  // the eye is in the block's space
    bool IsBefore(Vec3 place) const;
  };
  Vec3 eye_{0};
  std::vector<Block> blocks_;
};
