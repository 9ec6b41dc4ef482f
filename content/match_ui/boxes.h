// The last page after a match, with its rewards. Each is made by AddResultPage and has its controller on the
// same object.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

WidgetAnimator& AddAwardBoxes(SceneObject& pages);  // against players
WidgetAnimator& AddTournamentRewards(SceneObject& pages);
WidgetAnimator& AddMonsterRewards(SceneObject& pages);
