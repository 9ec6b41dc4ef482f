// Ids of the network views that exist from the start of a match. They must be the same in every player's
// game.
#pragma once

namespace ViewIds {

inline constexpr int kRoot = 1;         // the match's own components
inline constexpr int kKits = 2;         // kits placed in the level
inline constexpr int kSupplyDrops = 3;  // kits called by players

}
