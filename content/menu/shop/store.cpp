/*
 * Sets up the store's two pages in two passes: MakeStore creates them, and FillStore finds them by
 * the type of their controller, links them and adds their contents. MakeStore has to run first,
 * because FillStore dereferences what Find returns. The popups go to menu.popups rather than to a
 * page.
 */
#include "content/menu/menu.h"
#include "content/menu/shop/main_page.h"
#include "content/menu/shop/popups.h"
#include "content/menu/shop/shop.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shop/shop.h"
#include "game/menu/shop/store_main_page.h"

void MakeStore(const Menu& menu) {
  NewPage<StoreMainPageController>(menu, "Store", &BackgroundView::OnMainPageShowClick);
  NewPage<ShopController>(menu, "Shop");
}

void FillStore(const Menu& menu) {
  StoreMainPageController& store = *menu.pages.Find<StoreMainPageController>();
  ShopController& shop = *menu.pages.Find<ShopController>();
  store.View()._shopController = &shop;
  AddHeader(store.View(), "store_title", "", &StoreMainPageView::OnBtnBackClick);
  AddHeader(shop.View(), "store_title", "", &ShopView::OnShopBtnBackClick);
  AddMainPage(store);
  AddShop(shop);
  AddNotEnoughCurrency(menu.popups);
  AddYourReward(menu.popups);
  AddCrate(menu.popups);
  AddPackInfo(menu.popups);
  AddOffer(menu.popups);
}
