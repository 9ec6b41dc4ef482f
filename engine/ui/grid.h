// Arranges children of the same size in rows, starting at the upper left. The first child's size determines
// the distances.
#pragma once

#include "engine/ui/layout.h"

class Grid : public Layout {
 public:
  // Must be at least 1, since cells are divided by it.
  int columns = 3;
  Vec2 ContentSize() const override {
    const auto cells = Cells();
    if (cells.empty()) return {insets.left + insets.right, insets.top + insets.bottom};
    // Rounds up: 7 cells in 3 columns need (7 + 2) / 3 = 3 rows.
    const auto rows = (cells.size() + columns - 1) / columns;
    // Each step includes a gap, so one too many is taken off: 3 columns of 100 with a spacing of
    // 10 are 330 - 10 = 320 wide.
    return Vec2(insets.left + insets.right, insets.top + insets.bottom) + Step(cells) * Vec2(columns, rows) -
           Vec2(spacing);
  }

 private:
  std::vector<SceneObject*> Cells() const {
    std::vector<SceneObject*> cells;
    for (SceneObject* child : Owner().Children()) {
      if (child->ActiveSelf() && !child->Ending()) cells.push_back(child);
    }
    return cells;
  }
  Vec2 Step(const std::vector<SceneObject*>& cells) const {
    // Needs at least one cell, which both callers ensure.
    return PlaceOf(*cells.front()).size + Vec2(spacing);
  }
  void UpdateLayout() override {
    const auto cells = Cells();
    for (std::size_t i = 0; i < cells.size(); ++i) {
      Place& cell = PlaceOf(*cells[i]);
      const Vec2 at =
          Step(cells) * Vec2(i % columns, i / columns) + Vec2(insets.left, insets.top) + cell.size / 2.0f;
      // The pivot is the centre, hence the half size above; y is negative because it counts down
      // from the top.
      cell = {{0, 1}, {0, 1}, {0.5f, 0.5f}, {at.x, -at.y}, cell.size};
    }
  }
};
