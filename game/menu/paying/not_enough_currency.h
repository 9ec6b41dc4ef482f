// The two smallest bundles of money that cover what the player lacks for something: CanPay() shows them.
#pragma once

#include "game/framework/screens/value_views.h"
#include "game/menu/parts/rows.h"
#include "game/menu/paying/currency_item.h"
#include "game/menu/paying/in_apps.h"
#include "game/menu/shell/shell_popups.h"

class MenuHUDView;

class PopupNotEnoughCurrencyView : public HidingPopupView {
 public:
  CurrencyType CurCurrencyType = CurrencyType::Gold;  // or Credits; set before it is shown

  Ref<SceneObject> GoldPrice, CreditsPrice;  // the titles; one of them is shown
  Ref<LocalizationTextUI> _textPrice;
  Rows<CurrencyItem> items;
  Ref<SceneObject> btnMoreCurrency;  // hidden where there is no store

  void Show(int price);           // what is missing; 100 for anything below 1
  void Offer(CurrencyType type);  // nothing is: he just wants more
  void OnBtnMoreCurrency();       // to all bundles

 protected:
  void WhenEnabled() override;
  void WhenPaused(bool paused) override;

 private:
  InApps::List FindNearestPurchases() const;
  MenuHUDView* Bar() const;
  int missing = 100;
  bool isAskedFor = false;
};
