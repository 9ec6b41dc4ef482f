// The shop: black market, money, boosts, crates and packs, one tab each.
#pragma once

#include "game/menu/shell/menu_page.h"

class BlackMarketController;

class ShopView : public UIView {
 public:
  Event<> OnShopBtnBackClickEvent, OnShopBtnCurrencyClickEvent;
  Ref<BlackMarketController> _blackMarketController;

  void OnShopBtnBackClick() { OnShopBtnBackClickEvent.Raise(); }
  void OnShopBtnCurrencyClick() { OnShopBtnCurrencyClickEvent.Raise(); }
};

class ShopController : public UIController<ShopView> {
 public:
  Ref<SceneObject> PreviousPage;  // where the way back leads; none: the store's first page
};
