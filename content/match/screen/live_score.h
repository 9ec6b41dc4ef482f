// Time and score at the top of the screen.
#pragma once

#include "engine/scene/scene_object.h"

class ResultsView;

void AddLiveScore(SceneObject& results, ResultsView& view);
