// The ladder of leagues, and where the player stands on it.
#pragma once

#include "game/menu/shell/menu_page.h"

class LeaguesView : public MenuPageView {};

class LeaguesController : public UIController<LeaguesView> {};
