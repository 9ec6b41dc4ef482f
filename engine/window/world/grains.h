// Pictures of what surfaces consist of, such as bricks and planks. A processor can look them up much faster
// than it could calculate them for each pixel.
#pragma once

#include "engine/window/gpu/gpu.h"

class Grains {
 public:
  // Declares kGrainSize for shaders: how many metres a picture covers before it repeats.
  static const char* const kSize;

  void Draw();               // once, before any frame
  void Use(int unit) const;  // for a sampler2DArray

 private:
  GpuObject<gpu::RemoveTexture> texture_;
};
