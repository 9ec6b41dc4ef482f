// What a level file writes as one entry, as the blocks that it is built of.
#pragma once

#include "engine/level/level.h"

std::vector<LevelBlock> BlocksOf(const LevelWall& wall);
std::vector<LevelBlock> BlocksOf(const LevelStairs& stairs);
std::vector<LevelBlock> BlocksOf(const LevelRamp& ramp);
