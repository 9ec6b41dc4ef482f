// Adds everything to a level's look and sound except its blocks: quality settings, visual effects, weather,
// ambient sounds and music.
#pragma once

#include "engine/level/build_level.h"

void AddPlace(const PlacedLevel& level);
