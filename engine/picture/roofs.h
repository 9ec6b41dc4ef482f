// The height of the level at each place, so that it doesn't rain indoors.
#pragma once

#include "engine/base/math.h"

class Roofs {
 public:
  void Add(Vec3 lowest, Vec3 highest);  // opposite corners of a box
  bool IsAbove(Vec3 point) const;       // whether there is a roof above it

 private:
  static constexpr int kSide = 160;     // cells
  static constexpr float kCell = 0.5f;  // metres
  static int CellOf(float at) { return static_cast<int>(std::floor(at / kCell)) + kSide / 2; }
  std::vector<float> heights_;  // empty: there are no roofs
};
