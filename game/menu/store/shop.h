// The shop: black market, money, boosts, crates and packs, one tab each.
#pragma once

#include "game/menu/shell/menu_page.h"

class BlackMarketController;

class ShopView : public UIView {
 public:
  Event<> OnShopBtnBackClickEvent, OnShopBtnBlackMarketClickEvent, OnShopBtnCurrencyClickEvent;
  Event<> OnShopBtnBoostsClickEvent, OnShopBtnCratesClickEvent, OnShopBtnPacksClickEvent;
  Ref<BlackMarketController> _blackMarketController;

  void OnShopBtnBackClick() { OnShopBtnBackClickEvent.Raise(); }
  void OnShopBtnBlackMarketClick() { OnShopBtnBlackMarketClickEvent.Raise(); }
  void OnShopBtnCurrencyClick() { OnShopBtnCurrencyClickEvent.Raise(); }
  void OnShopBtnBoostsClick() { OnShopBtnBoostsClickEvent.Raise(); }
  void OnShopBtnCratesClick() { OnShopBtnCratesClickEvent.Raise(); }
  void OnShopBtnPacksClick() { OnShopBtnPacksClickEvent.Raise(); }
};

class ShopController : public UIController<ShopView> {
 public:
  Ref<SceneObject> PreviousPage;  // where the way back leads; none: the store's first page
};
