// Lines about others at the right edge, words of praise below the crosshair.
#pragma once

#include "engine/scene/scene_object.h"

class CombosController;
class KillFeedController;

KillFeedController& AddKillFeed(SceneObject& hud);
CombosController& AddCombos(SceneObject& hud);
