// Adds the player's score and rank in the current tournament, as a line of 386 x 56 units.
#pragma once

#include "engine/scene/scene_object.h"

class TournamentBadge;

TournamentBadge& AddBadge(SceneObject& parent);
