// Offers the two smallest bundles of Golds or Credits that cover what the player lacks for a purchase.
// CanPay() opens it.
#pragma once

#include "game/account/purchases/in_apps.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/parts/rows.h"
#include "game/menu/paying/currency_item.h"
#include "game/widgets/value_views.h"

class MenuHUDView;

class PopupNotEnoughCurrencyView : public HidingPopupView {
 public:
  // Gold or Credits. Set this before showing the popup.
  CurrencyType CurCurrencyType = CurrencyType::Gold;

  Ref<SceneObject> GoldPrice, CreditsPrice;  // the titles; only one is shown
  Ref<LocalizationTextUI> _textPrice;
  Rows<CurrencyItem> items;
  Ref<SceneObject> btnMoreCurrency;  // hidden in a match, where there is no store

  void Show(int price);           // `price` is the missing amount; values below 1 count as 100
  void Offer(CurrencyType type);  // opens the popup for players who just want more money
  void OnBtnMoreCurrency();       // opens the shop's tab with all bundles

 protected:
  void WhenEnabled() override;
  void WhenPaused(bool paused) override;

 private:
  InApps::List FindNearestPurchases() const;
  MenuHUDView* Bar() const;
  int missing = 100;
  bool isAskedFor = false;
};
