// Compares how players walk with the ways of bots and monsters.
#pragma once

#include "engine/base/math.h"

struct Walks {
  // From here, players can walk straight on, but bots and monsters would go a long way around.
  std::vector<Vec3> detours;
  // From here, bots and monsters walk straight on, but players are stopped.
  std::vector<Vec3> stops;
};

// Walks on from each of these places on the ground, in four directions.
Walks TryWalks(const std::vector<Vec3>& places);
