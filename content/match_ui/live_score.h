// Time and score at the upper edge.
#pragma once

#include "engine/scene/scene_object.h"

class ResultsView;

void AddLiveScore(SceneObject& results, ResultsView& view);
