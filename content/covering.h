// A picture that covers what it lies on, whatever the screen's shape.
#pragma once

#include "engine/ui/layout.h"

class Covering : public SettledWidget {
 public:
  Covering() : SettledWidget(false) {}
  Vec2 shape{1, 1};  // the picture's; what doesn't fit is cut off

 private:
  void Settle() override;
};
