// Clips its object and everything below it to its rectangle. Parts outside can be neither seen nor touched.
#pragma once

#include "engine/ui/widget.h"

class Mask : public Widget {
 public:
  Mask() : Widget(false) {}
};
