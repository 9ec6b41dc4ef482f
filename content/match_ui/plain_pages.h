// What stands in for the pause screen until it is built: one can come into play and leave.
#pragma once

#include "engine/scene/scene_object.h"

void AddPlainPause(SceneObject& screen);
