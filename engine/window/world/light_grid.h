// The light of a level's fixed lamps, calculated once for each cubic metre, including shadows. Drawing a
// frame therefore takes the same time for any number of lamps. The same cells store where it doesn't rain.
#pragma once

#include "engine/picture/light.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/world/shade_grid.h"

class LightGrid {
 public:
  void Follow(const std::vector<const Light*>& lamps);  // call it in each frame; it calculates once per scene
  void Set(const GpuProgram& program, int unit) const;  // for the program in use; also uses the next unit

 private:
  void Measure(const std::vector<const Light*>& lamps);
  Vec3 MiddleOf(glm::ivec3 cell) const;
  void Add(const Light& lamp);
  Vec3 LightAt(Vec3 place) const;

  GpuVolume light_;
  std::vector<Vec4> cells_;  // light, and 1 under a roof
  glm::ivec3 counts_{0};     // number of cells on each axis; 0: there are no lamps
  Vec3 from_{0};             // the lowest corner
  int scene_ = -1;
  ShadeGrid shade_;
};
