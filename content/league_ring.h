// The ring around a league's crown tells how far the next league is.
#pragma once

#include "content/pieces.h"

// Fills the emblem and is open below.
Image& LeagueRing(SceneObject& emblem, const std::string& name, Color color);
