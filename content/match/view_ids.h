// The network views that stand in a match's scene from the start. Every player's game gives them the same
// ids.
#pragma once

namespace ViewIds {

inline constexpr int kRoot = 1;         // the match's own components
inline constexpr int kKits = 2;         // those that lie in the level
inline constexpr int kSupplyDrops = 3;  // those that are called

}
