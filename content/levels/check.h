// Finds problems in a level that would spoil a match: too few spawn points, unreachable places, teams that
// see each other at the start, very long views, traps, typing errors.
#pragma once

#include "engine/level/build_level.h"

// Returns one line for each problem, with its place in the level's file. Call it right after building the
// level. Runs one frame.
std::vector<std::string> FaultsOf(const PlacedLevel& level, bool hasMonsters = false);

// Reads all levels that the game can open, without building them. Throws a std::runtime_error with file and
// entry for mistakes that would spoil a match, so that the game stops at startup instead.
void CheckPlans();

// Builds every map, one after the other, and prints its problems. Returns false if there are any.
bool CheckMaps();
