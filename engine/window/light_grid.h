// The light of a level's fixed lamps, worked out once for each cubic metre, with the shade of what stands in
// its way. However many lamps there are, a frame pays for none. The same cells know where it doesn't rain.
#pragma once

#include "engine/picture/light.h"
#include "engine/window/gpu.h"
#include "engine/window/shade_grid.h"

class LightGrid {
 public:
  void Follow(const std::vector<const Light*>& lamps);  // in each frame; works once for each scene
  void Set(const GpuProgram& program, int unit) const;  // which is in use; the next unit is taken, too

 private:
  void Measure(const std::vector<const Light*>& lamps);
  Vec3 MiddleOf(glm::ivec3 cell) const;
  void Add(const Light& lamp);
  void Upload();

  GpuObject<gpu::RemoveTexture> texture_;
  std::vector<Vec4> cells_;  // light, and 1 below a roof
  glm::ivec3 counts_{0};     // of cells; none: there are no lamps
  Vec3 from_{0};             // the lowest corner
  int scene_ = -1;
  ShadeGrid shade_;
};
