// Can reject pointers for everything on and below its object.
#pragma once

#include "engine/ui/widget.h"

class HitFilter : public Widget {
 public:
  HitFilter() : Widget(false) {}
  virtual bool Accepts(Vec2 screenPoint) const = 0;
};
