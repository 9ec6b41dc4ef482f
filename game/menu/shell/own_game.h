// A match of the player's own: he chooses map and mode.
#pragma once

#include "game/menu/shell/menu_page.h"

class OwnGameView : public MenuPageView {};

class OwnGameController : public UIController<OwnGameView> {};
