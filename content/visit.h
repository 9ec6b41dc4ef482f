// Scenes that are opened alone to be looked at. Some need a while: they sign in, enter a room, press buttons.
#pragma once

namespace Visit {

inline bool isUnderWay = false;  // until all that was asked for is there

}
