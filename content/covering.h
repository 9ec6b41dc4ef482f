// A picture that always fills its parent: it keeps its shape, and what doesn't fit is cut off.
#pragma once

#include "engine/ui/layout.h"

class Covering : public UpdatedWidget {
 public:
  Covering() : UpdatedWidget(false) {}
  Vec2 shape{1, 1};  // width and height of the picture, in any unit

 private:
  void UpdateLayout() override;
};
