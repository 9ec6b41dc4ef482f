// The store's popups that others show.
#pragma once

#include "game/framework/screens/value_views.h"
#include "game/menu/shell/shell_popups.h"

class PopupYourRewardView : public ChainedPopupView {
 public:
  void ActivateTournamentSkinTitle() {}
};

class PopupNotEnoughCurrencyView : public HidingPopupView {
 public:
  CurrencyType CurCurrencyType = CurrencyType::Gold;  // or Credits; set before it is shown

  void Show(int price);  // what is missing; 100 for anything below 1

 private:
  int missing = 0;
};
