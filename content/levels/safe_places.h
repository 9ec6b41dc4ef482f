// Finds places where players can stay in a match against monsters, although no monster can hit them there and
// the game doesn't warn them.
#pragma once

#include "engine/base/math.h"

// Tries all edges from which players can hang, and all ladders. Returns the position of the player's feet for
// each such place.
std::vector<Vec3> SafePlaces();
