// Friends, recent teams, the search for others, and who is blocked.
#pragma once

#include "game/menu/shell/menu_page.h"

class FriendsView : public MenuPageView {};

class FriendsController : public UIController<FriendsView> {};
