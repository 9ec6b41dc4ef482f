// The boards of the best: everybody, and the player's friends. Standing twice in the menu, they also show the
// best against monsters.
#pragma once

#include "game/menu/shell/menu_page.h"

namespace Leaderboards {

class LeaderboardsView : public MenuPageView {};

class LeaderboardsController : public UIController<LeaderboardsView> {
 public:
  Ref<SceneObject> PreviousPage;  // where the way back leads; none: home
};

}
