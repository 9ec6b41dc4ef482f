// Shows a label in this frame only, for code that draws in every frame.
#pragma once

#include "engine/base/math.h"

struct ShownLabel {
  Rect rect;  // in screen pixels, y from the top
  std::string text;
  Color color;
  bool boxed = false;  // on a dark background, for names of objects in the world; all widgets cover it
};

void FrameLabel(const Rect& rect, std::string text, Color color = {}, bool boxed = false);
const std::vector<ShownLabel>& FrameLabels();
