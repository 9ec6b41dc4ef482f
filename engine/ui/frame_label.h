// A label for this frame only, for those who draw anew in each.
#pragma once

#include "engine/base/math.h"

struct ShownLabel {
  Rect rect;  // in screen pixels, y from the top
  std::string text;
  Color color;
  bool boxed = false;  // on a dark plate, which names a thing in the world: all widgets cover it
};

void FrameLabel(const Rect& rect, std::string text, Color color = {}, bool boxed = false);
const std::vector<ShownLabel>& FrameLabels();
