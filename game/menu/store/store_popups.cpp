/*
 * Stores the missing amount before the popup opens; prices below 1 become 100.
 */
#include "game/menu/store/store_popups.h"

void PopupNotEnoughCurrencyView::Show(int price) {
  constexpr int kLeastOffer = 100;
  missing = price < 1 ? kLeastOffer : price;
  HidingPopupView::Show();
}
