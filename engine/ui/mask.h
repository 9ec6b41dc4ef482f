// Cuts off what lies outside its rectangle, for the eye and for the finger.
#pragma once

#include "engine/ui/widget.h"

class Mask : public Widget {
 public:
  Mask() : Widget(false) {}
};
