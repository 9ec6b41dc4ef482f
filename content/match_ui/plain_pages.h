// What stands in for the pause screen, the scoreboard and the result pages until they are built: one can come
// into play, see who leads, and go home.
#pragma once

#include "engine/scene/scene_object.h"

void AddPlainPause(SceneObject& screen);
void AddPlainResults(SceneObject& screen);
