// A soft, round shadow below each character that casts no real one, so that it appears to stand on the
// ground.
#pragma once

#include "engine/picture/renderers.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/world/eye.h"
#include "engine/window/world/shadow_map.h"

class SoftShadows {
 public:
  SoftShadows();

  void Begin() { shadows_.clear(); }
  void Add(const Renderer& renderer);  // ignored if it needs no such shadow
  void Draw(const Camera& camera, const Eye& eye, const ShadowMap& shadows);

 private:
  struct Disc {
    Vec3 place{0}, normal{0};
    float depth = 0;  // at its centre; 1: black
  };
  struct SoftShadow {
    Disc disc;
    Bounds figure;
    int layer = 0;
  };

  GpuProgram program_;
  GpuBuffer buffer_;
  GpuShape shape_;
  std::vector<SoftShadow> shadows_;
  std::vector<Disc> seen_;
};
