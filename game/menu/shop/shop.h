// The shop, with one tab each for the black market, money, boosts, crates and packs.
#pragma once

#include "game/menu/shell/menu_page.h"

class BlackMarketController;
class TabsController;
class Toggle;

enum class ShopTab { BlackMarket, Currency, Boosts, Crates, Packs };

class ShopView : public MenuPageView {
 public:
  Event<ShopTab> OnTabClickEvent;  // only has an effect while the shop is open

  std::vector<Ref<Toggle>> tabs;  // in the order of ShopTab, like the panels
  Ref<TabsController> panels;
  Ref<BlackMarketController> _blackMarketController;

  void OnShopBtnBackClick() { OnBtnBackClick(); }
  void OnShopBtnBlackMarketClick() { OnTabClickEvent.Raise(ShopTab::BlackMarket); }
  void OnShopBtnCurrencyClick() { OnTabClickEvent.Raise(ShopTab::Currency); }
  void OnShopBtnBoostsClick() { OnTabClickEvent.Raise(ShopTab::Boosts); }
  void OnShopBtnCratesClick() { OnTabClickEvent.Raise(ShopTab::Crates); }
  void OnShopBtnPacksClick() { OnTabClickEvent.Raise(ShopTab::Packs); }
};

class ShopController : public MenuPageController<ShopView> {
 protected:
  void _OnEnable() override;

 private:
  void ShowTab(ShopTab tab);
};
