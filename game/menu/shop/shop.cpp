/*
 * Opens the shop and switches its panels when a tab is clicked.
 */
#include "game/menu/shop/shop.h"

#include "engine/ui/toggle.h"
#include "game/account/own.h"
#include "game/widgets/navigation.h"

void ShopController::_OnEnable() {
  ShopView& view = View();
  view.OnTabClickEvent.Hear(this, &ShopController::ShowTab);
  const bool tournament = Own::IsInTournament();
  for (const ShopTab tab : {ShopTab::BlackMarket, ShopTab::Boosts})
    view.tabs[static_cast<std::size_t>(tab)]->Owner().SetActive(!tournament);
  // A tab that is already open stays open on the next visit.
  if (!view.panels->CurrentTab) ShowTab(ShopTab::Crates);  // it contains the free crate
}

void ShopController::ShowTab(ShopTab tab) {
  TabsController& panels = *View().panels;
  // The panels' order must match ShopTab: Crates has the value 3, so it opens the fourth child.
  panels.ToggleTab(*panels.Owner().Children()[static_cast<std::size_t>(tab)]);
}
