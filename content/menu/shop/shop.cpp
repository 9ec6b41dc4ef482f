// The shop's page: the tabs, and the panels that they open.
#include "content/menu/shop/shop.h"

#include "content/menu/menu_look.h"
#include "content/menu/shop/look.h"
#include "content/menu/shop/tabs.h"
#include "game/menu/shop/shop.h"

using namespace MenuLook;

// Tab titles, panel names and the calls that fill the panels pair up by index, so a new tab needs
// its entry at the same place in all three. Panels takes view.tabs, so the tabs have to be made
// first.
void AddShop(ShopController& shop) {
  ShopView& view = shop.View();
  SceneObject& page = view.Owner();
  view.tabs = Tabs(page, {Anchor::TopLeft, {kEdge, -kTop}, {Columns(5), kFinger}},
                   {"store_black_market", "store_currency", "store_boosts", "store_crates", "store_packs"});
  TabsController& panels =
      Panels(page, Place(), view.tabs, {"BlackMarket", "Currency", "Boosts", "Crates", "Packs"});
  view.panels = &panels;
  const auto& parts = panels.Owner().Children();
  AddBlackMarketTab(*parts[0], view);
  AddCurrencyTab(*parts[1]);
  AddBoostsTab(*parts[2]);
  AddCratesTab(*parts[3]);
  AddPacksTab(*parts[4]);
}
