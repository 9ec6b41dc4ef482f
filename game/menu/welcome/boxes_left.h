// Offers the boxes that the player has won, but not opened. If they close it, the next menu offers the
// remaining boxes again.
#pragma once

#include "game/framework/core/popup_manager.h"

class MatchResultsRewardsController;

class PopupBoxesLeftView : public HidingPopupView {
 public:
  Ref<MatchResultsRewardsController> boxes;  // fill this before showing the popup
};
