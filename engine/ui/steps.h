// Controls menus without a mouse: a directional pad or stick moves the pointer from control to control.
#pragma once

#include "engine/base/math.h"

// Returns the pointer's new position after a step in this direction, in screen pixels. First choice is a
// control inside the current one, such as a button in a row, then the nearest control in this direction. If
// there is none, the pointer doesn't move. If it isn't on a control yet, it goes to the nearest one. On a
// slider, horizontal steps change the value instead.
Vec2 StepFrom(Vec2 from, Vec2 direction);
