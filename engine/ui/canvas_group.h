// Fades everything on and below its object.
#pragma once

#include "engine/ui/widget.h"

class CanvasGroup : public Widget {
 public:
  CanvasGroup() : Widget(false) {}
  float opacity = 1;  // multiplied by the groups above; invisible widgets can still be pressed
};
