// How much light from the sky reaches each place of a level: less in corners, alleys and under roofs. This is
// calculated once from the level's blocks, so that drawing a frame only has to look it up.
#pragma once

#include "engine/window/gpu.h"

class ShadeGrid {
 public:
  void Follow();                                        // call it in each frame; it calculates once per scene
  void Set(const GpuProgram& program, int unit) const;  // for the program in use

 private:
  GpuObject<gpu::RemoveTexture> texture_;
  bool isEmpty_ = true;  // the scene has no blocks
  int scene_ = -1;
};
