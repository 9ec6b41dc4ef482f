// Adds invisible shapes that cast a level's shadows, so that its many small parts don't have to.
#pragma once

#include "engine/level/build_level.h"

// Adds one shape for the blocks in each region, and one to each prop.
void AddShadowCasters(SceneObject& scene, const PlacedLevel& placed);
