// The background of the first screen and the loading screens: towers in front of the evening sky.
#pragma once

#include "engine/scene/scene_object.h"

void AddDusk(SceneObject& screen);  // fills the screen, regardless of its shape
