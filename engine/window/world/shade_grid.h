// How much light from the sky reaches each place of a level: less in corners, alleys and under roofs. This is
// calculated once from the level's blocks, so that drawing a frame only has to look it up.
#pragma once

#include "engine/picture/mesh.h"
#include "engine/window/gpu/gpu.h"

class ShadeGrid {
 public:
  void Follow();  // call it in each frame; it calculates once per scene
  // Stores the light of lamps, too, so that a processor only needs one look-up. Call it after Follow().
  void AddLamps(const std::function<Vec3(Vec3 place)>& lightAt);
  void Set(const GpuProgram& program, int unit) const;  // for the program in use

 private:
  GpuVolume light_;
  std::vector<Color32> cells_;  // the light of lamps, and in `a` the share of the sky's; empty without blocks
  int scene_ = -1;
};
