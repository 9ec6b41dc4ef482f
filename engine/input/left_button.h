// The left mouse button's presses and releases in this frame, for gestures that fit between two frames.
#pragma once

#include "engine/base/math.h"

namespace Input {

struct ButtonChange {
  Vec2 position{0};  // where the pointer was at that moment
  bool down = false;
};
// In order. Contains at most one press: players click repeatedly while the picture is frozen.
const std::vector<ButtonChange>& LeftButtonChanges();

}
