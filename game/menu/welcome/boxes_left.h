// The boxes that a player has won and not opened yet. Whoever closes it finds the others in the next menu.
#pragma once

#include "game/menu/shell/shell_popups.h"

class MatchResultsRewardsController;

class PopupBoxesLeftView : public HidingPopupView {
 public:
  Ref<MatchResultsRewardsController> boxes;  // the page, filled before it is shown
};
