// A ring around a league's emblem that shows the player's progress to the next league.
#pragma once

#include "content/pieces.h"

// Fills the emblem's area. The ring has a gap at the bottom.
Image& LeagueRing(SceneObject& emblem, const std::string& name, Color color);
