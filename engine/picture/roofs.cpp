/*
 * Keeps the greatest height of all added boxes for each cell of a grid around the origin.
 */
#include "engine/picture/roofs.h"

void Roofs::Add(Vec3 lowest, Vec3 highest) {
  if (heights_.empty()) heights_.assign(std::size_t{kSide} * kSide, -kInfinity);
  // At -0.3 metres, the cell is -1 + 80 = 79. For a box beyond the grid, the first cell comes
  // after the last, so nothing is stored.
  const int fromX = std::max(0, CellOf(lowest.x)), toX = std::min(kSide - 1, CellOf(highest.x));
  const int fromZ = std::max(0, CellOf(lowest.z)), toZ = std::min(kSide - 1, CellOf(highest.z));
  for (int z = fromZ; z <= toZ; ++z) {
    for (int x = fromX; x <= toX; ++x) {
      float& height = heights_[static_cast<std::size_t>(z * kSide + x)];
      height = std::max(height, highest.y);
    }
  }
}

bool Roofs::IsAbove(Vec3 point) const {
  const int x = CellOf(point.x), z = CellOf(point.z);
  if (heights_.empty() || x < 0 || z < 0 || x >= kSide || z >= kSide) return false;
  return heights_[static_cast<std::size_t>(z * kSide + x)] > point.y;
}
