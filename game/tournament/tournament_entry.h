// What a press on the tournament's button does, on whichever page of the menu it stands.
#pragma once

#include "engine/base/ref.h"

class GameOnManager;
class MainSceneConnection;

namespace TournamentEntry {

// Into the one that runs, or from it back to the career. Else a popup tells why not. Both may be absent.
void Press(const Ref<GameOnManager>& manager, const Ref<MainSceneConnection>& hub);

}
