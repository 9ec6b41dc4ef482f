#include "game/menu/shop/shop.h"

#include "engine/ui/toggle.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/screens/navigation.h"
#include "game/menu/home/home.h"
#include "game/menu/shell/background.h"
#include "game/menu/shop/store_main_page.h"

void ShopController::_OnEnable() {
  ShopView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &ShopController::OnShopBackBtn);
  view.OnTabClickEvent.Hear(this, &ShopController::ShowTab);
  view._homeController->Owner().SetActive(false);
  view._backgroundCanvas->OnCommonShowClick();
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  const bool tournament = profile && profile->Tournament.TournamentMode();
  for (const ShopTab tab : {ShopTab::BlackMarket, ShopTab::Boosts})
    view.tabs[static_cast<std::size_t>(tab)]->Owner().SetActive(!tournament);
  if (!view.panels->CurrentTab) ShowTab(ShopTab::Crates);  // the free one is there
}

void ShopController::_OnDisable() {
  const ShopView& view = View();
  if (PreviousPage) {
    view._backgroundCanvas->OnHideAllClick();
  } else if (view._homeController) {
    view._homeController->Owner().SetActive(true);
  }
}

void ShopController::ShowTab(ShopTab tab) {
  TabsController& panels = *View().panels;
  panels.ToggleTab(*panels.Owner().Children()[static_cast<std::size_t>(tab)]);
}

void ShopController::OnShopBackBtn() {
  Owner().SetActive(false);
  const Ref<SceneObject> previous = std::exchange(PreviousPage, nullptr);
  (previous ? *previous : View()._storeMainPageController->Owner()).SetActive(true);
}
