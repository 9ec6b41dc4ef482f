// Colours for the local player, their team and the other team: in names above heads, map icons and kill
// messages.
#pragma once

#include "engine/base/math.h"

struct ColorKeys {
  static constexpr Color MyTeamColor{0, 0.64f, 1}, OtherTeamColor{1, 0, 0.28f}, MineColor{1, 1, 1};
};
