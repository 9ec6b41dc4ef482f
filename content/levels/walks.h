// Compares how players walk with the ways of bots and monsters.
#pragma once

#include "engine/base/math.h"

struct Walk {
  Vec3 from, to;
};
struct Walks {
  std::vector<Walk> detours;  // players walk straight there, but bots and monsters go a long way around
  std::vector<Walk> stops;    // bots and monsters walk straight there, but players are stopped
};

// Tries short walks from each of these places on the ground, in four directions.
Walks TryWalks(const std::vector<Vec3>& places);
