/*
 * Builds the store's two pages, a landing page and the shop, and the popups that go with them.
 * MakeStore must run first, because FillStore dereferences the two controllers that it leaves in
 * the HUD. FillStore then gives each page's view the other page's controller and adds the
 * contents.
 */
#include "content/menu/menu.h"
#include "content/menu/store/landing.h"
#include "content/menu/store/popups.h"
#include "content/menu/store/shop.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shop/shop.h"
#include "game/menu/shop/store_main_page.h"

void MakeStore(const Menu& menu) {
  menu.hud._storeMainPageController = &NewPage<StoreMainPageController>(menu, "Store");
  menu.hud._shopController = &NewPage<ShopController>(menu, "Shop");
}

void FillStore(const Menu& menu) {
  StoreMainPageController& store = *menu.hud._storeMainPageController;
  ShopController& shop = *menu.hud._shopController;
  store.View()._shopController = &shop;
  shop.View()._storeMainPageController = &store;
  AddHeader(store.View(), "store_title", "", &StoreMainPageView::OnBtnBackClick);
  AddHeader(shop.View(), "store_title", "", &ShopView::OnShopBtnBackClick);
  AddLandingPage(store);
  AddShop(shop);
  AddNotEnoughCurrency(menu.popups);
  AddYourReward(menu.popups);
  AddPackInfo(menu.popups);
}
