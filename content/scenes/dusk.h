// The picture behind the first screen and the loaders: towers against the evening sky.
#pragma once

#include "engine/scene/scene_object.h"

void AddDusk(SceneObject& screen);  // covers it, whatever its shape
