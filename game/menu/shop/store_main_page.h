// The store's first page: today's offers, the player's supplies for upgrades, and buttons that lead to the
// shop's tabs.
#pragma once

#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/shop/shop.h"

class StoreMainPageView : public MenuPageView {
 public:
  Event<ShopTab> OnBtnSectionClickEvent;

  Ref<ShopController> _shopController;
  Ref<Text> TimeTextRemain;  // the time until the black market's items change
  Ref<SceneObject> CareerHint, TournamentHint;
  DataItemInfo parts, weaponKits, armorKits;

  void OnBtnSectionClick(ShopTab tab) { OnBtnSectionClickEvent.Raise(tab); }
  void UpdateProgressInfo();

 protected:
  void WhenEnabled() override { UpdateProgressInfo(); }
};

class StoreMainPageController : public MenuPageController<StoreMainPageView> {
 public:
  void ShowSection(ShopTab tab);

 protected:
  void _OnEnable() override;

 private:
  void ShowContainerTime();
  void ChangeContainer();
};
