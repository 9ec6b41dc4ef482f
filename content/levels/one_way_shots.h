// Finds places where players can shoot others, but can't be hit.
//
// Shots stop at the outside of a prop, but not at its inside. So this happens wherever a player's head and
// chest fit into a part of a prop, such as a roof that doesn't stop players.
#pragma once

#include "engine/base/math.h"

// Examines all props in the world. Returns the position of the player's feet for each such place.
std::vector<Vec3> PlacesWithOneWayShots();
