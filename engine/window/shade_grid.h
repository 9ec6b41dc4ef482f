// How much of the sky's light reaches each place of a level: less in corners, in lanes and under roofs. It is
// worked out once, from the level's blocks, so that a frame pays only for looking it up.
#pragma once

#include "engine/window/gpu.h"

class ShadeGrid {
 public:
  void Follow();                                        // in each frame; works once for each scene
  void Set(const GpuProgram& program, int unit) const;  // which is in use

 private:
  GpuObject<gpu::RemoveTexture> texture_;
  bool isEmpty_ = true;  // the scene has no blocks
  int scene_ = -1;
};
