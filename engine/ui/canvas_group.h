// Fades everything on and below its object.
#pragma once

#include "engine/ui/widget.h"

class CanvasGroup : public Widget {
 public:
  CanvasGroup() : Widget(false) {}
  float opacity = 1;  // multiplied with that of the groups above; what can't be seen can still be pressed
};
