// The results page with experience, level and league.
#pragma once

#include "engine/scene/scene_object.h"

class WidgetAnimator;

WidgetAnimator& AddExperience(SceneObject& pages);
