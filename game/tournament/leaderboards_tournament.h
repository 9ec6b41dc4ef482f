// The best of the tournament under way.
#pragma once

#include "game/menu/shell/menu_page.h"

class LeaderboardsTournamentView : public MenuPageView {};

class LeaderboardsTournamentController : public UIController<LeaderboardsTournamentView> {};
