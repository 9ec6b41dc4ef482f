// Draws everything that engine/ui shows, from the back to the front.
#pragma once

#include "engine/window/atlas.h"

class CanvasPainter {
 public:
  void Paint(Vec2 screen);  // into the bound framebuffer of this size

 private:
  Atlas atlas_;
};
