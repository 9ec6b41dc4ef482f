// News of other players' kills at the right edge, and praise for the player's own below the crosshair.
#pragma once

#include "engine/scene/scene_object.h"

class CombosController;
class KillFeedController;

KillFeedController& AddKillFeed(SceneObject& hud);
CombosController& AddCombos(SceneObject& hud);
