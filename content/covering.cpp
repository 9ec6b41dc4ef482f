/*
 * Scales by the larger ratio: 2x1 in 100x100 becomes 200x100.
 */
#include "content/covering.h"

void Covering::UpdateLayout() {
  const Vec2 room = RectOf(*Owner().Parent()).Size();
  place.size = shape * std::max(room.x / shape.x, room.y / shape.y);
}
