// The player's score and place in the running tournament, in a line of 386 x 56 units.
#pragma once

#include "engine/scene/scene_object.h"

class TournamentBadge;

TournamentBadge& AddBadge(SceneObject& parent);
