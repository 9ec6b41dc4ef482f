#include "engine/window/world_painter.h"

void StartWorldPainter() {}
void EndWorldPainter() {}

void PaintWorld(Vec2) {}

bool HasModels(const SceneObject&) {
  return false;
}
void PaintModels(const SceneObject&, const Rect&, const Rect&, float) {}
