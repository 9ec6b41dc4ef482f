// Another name for the player: the first change is free.
#pragma once

#include "game/menu/shell/shell_popups.h"

class ChangePlayerNamePopupView : public HidingPopupView {};
