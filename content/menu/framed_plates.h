// Adds the background of a row or tile in a list where one entry can be selected. The selected one gets a
// frame.
#pragma once

#include "engine/base/math.h"

class ToggleButton;

void AddFramedPlates(ToggleButton& toggle, Color usual, Color chosen, float frame = 4);
