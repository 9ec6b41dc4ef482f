// The table of all players.
#pragma once

#include "engine/scene/scene_object.h"

class PopupResultsController;

// Adds the table for all game modes to a page. `afterMatch`: the page is part of the results, instead of an
// overlay during the match.
PopupResultsController& AddScoreboard(SceneObject& page, bool afterMatch);
