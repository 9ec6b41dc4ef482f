// The last pages after a match, where its rewards are. Each is made by AddResultPage and has its controller
// on the same object; none: there is no such page, and one gets home without it.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

Ref<WidgetAnimator> AddAwardBoxes(SceneObject& pages);  // against players
Ref<WidgetAnimator> AddTournamentRewards(SceneObject& pages);
Ref<WidgetAnimator> AddMonsterRewards(SceneObject& pages);
