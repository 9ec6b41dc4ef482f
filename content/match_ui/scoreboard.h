// The table of all players.
#pragma once

#include "engine/scene/scene_object.h"

class PopupResultsController;

// Fills the page with the table, for all modes: over the match, or as a page of the results.
PopupResultsController& AddScoreboard(SceneObject& page, bool afterMatch);
