// The invisible shapes that cast a level's shadows, so that its many pieces need not.
#pragma once

#include "engine/level/build_level.h"

// One for the blocks of each region, one on each prop.
void AddShadowCasters(SceneObject& scene, const PlacedLevel& placed);
