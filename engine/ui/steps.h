// Menus for players without a mouse: a cross or a stick leads from control to control.
#pragma once

#include "engine/base/math.h"

// Where the pointer stands after a step from this place, in screen pixels: on what its own control carries in
// this direction, as a row does its buttons, or else on the nearest control there. Where there is none it
// stays, but from no control it goes to the nearest one. A slider takes the steps along it for itself.
Vec2 StepFrom(Vec2 from, Vec2 direction);
