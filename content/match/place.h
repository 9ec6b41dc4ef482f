// How a place looks and sounds apart from its blocks: quality, effects, weather, ambience and music.
#pragma once

#include "engine/level/build_level.h"

void AddPlace(const PlacedLevel& level);
