// Looks for what would spoil a match on a level: too few places to come to life, places that can't be
// reached, sides that see each other start, views without end, traps, slips of the pen.
#pragma once

#include "engine/level/build_level.h"

// One line for each fault, with its place in the file. The level must have been built just now.
std::vector<std::string> FaultsOf(const PlacedLevel& level, bool hasMonsters = false);

// Reads the levels that the game opens, without building them. Throws a std::runtime_error with file and
// entry for what would spoil a match: then none begins.
void CheckPlans();

// Builds the maps of matches one after the other and prints their faults. False when there are any.
bool CheckMaps();
