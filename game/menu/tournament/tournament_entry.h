// Handles a press on the tournament button, which several pages of the menu have.
#pragma once

#include "engine/base/ref.h"

class GameOnManager;
class MainSceneConnection;

namespace TournamentEntry {

// Enters the current tournament, or returns from it to the career. If that isn't possible, a popup says why.
// Both arguments may be null.
void Press(const Ref<GameOnManager>& manager, const Ref<MainSceneConnection>& hub);

}
