// Menus for players without a mouse: a cross or a stick leads from control to control.
#pragma once

#include "engine/base/math.h"

// Where the pointer stands after a step from this place, in screen pixels: on the next control that lies in
// the direction, or on the nearest one when it came from none. A slider takes the steps along it for itself.
Vec2 StepFrom(Vec2 from, Vec2 direction);
