// Converts shapes from a level file to the blocks that they are built from.
#pragma once

#include "engine/level/level.h"

std::vector<LevelBlock> BlocksOf(const LevelWall& wall);
std::vector<LevelBlock> BlocksOf(const LevelStairs& stairs);
std::vector<LevelBlock> BlocksOf(const LevelRamp& ramp);
