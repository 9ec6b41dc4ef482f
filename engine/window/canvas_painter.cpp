/*
 * Starts a new atlas frame whenever the screen is painted.
 */
#include "engine/window/canvas_painter.h"

void CanvasPainter::Paint(Vec2) {
  atlas_.BeginFrame();
}
