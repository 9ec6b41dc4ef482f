// The rewards, on the last results page after a match. Each function creates the page with AddResultPage and
// adds its controller to the same object.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

WidgetAnimator& AddAwardBoxes(SceneObject& pages);  // after matches between players
WidgetAnimator& AddTournamentRewards(SceneObject& pages);
WidgetAnimator& AddMonsterRewards(SceneObject& pages);
