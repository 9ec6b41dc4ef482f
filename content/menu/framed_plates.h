// The ground of rows and tiles of which one is chosen: that one has a frame.
#pragma once

#include "engine/base/math.h"

class ToggleButton;

void AddFramedPlates(ToggleButton& toggle, Color usual, Color chosen, float frame = 4);
