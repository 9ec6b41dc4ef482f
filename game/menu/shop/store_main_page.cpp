#include "game/menu/shop/store_main_page.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/player_settings_storage.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/home/home.h"
#include "game/menu/shell/background.h"
#include "game/menu/shop/countdown.h"

static void Show(const DataItemInfo& counter, int count) {
  counter.Text->text = ToText(count);
  counter.Available->SetActive(count > 0);
  counter.Unavailable->SetActive(count == 0);
}

void StoreMainPageView::UpdateProgressInfo() {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!profile) return;
  Show(parts, profile->Progress.Parts);
  Show(weaponKits, profile->Progress.WeaponKits);
  Show(armorKits, profile->Progress.ArmorKits);
}

void StoreMainPageController::_OnEnable() {
  StoreMainPageView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &StoreMainPageController::OnShopBackBtn);
  view.OnBtnSectionClickEvent.Hear(this, &StoreMainPageController::ShowSection);
  Owner().Root().Get<MainSceneConnection>()->_playerSettingsStorage->OnDataLoaded.Hear(
      this, &StoreMainPageController::ShowContainerTime);
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  const bool tournament = profile && profile->Tournament.TournamentMode();
  view.CareerHint->SetActive(!tournament);
  view.TournamentHint->SetActive(tournament);
  view._homeController->Owner().SetActive(false);
  view._backgroundCanvas->OnMainPageShowClick();
  ShowContainerTime();
}

void StoreMainPageController::_OnDisable() {
  if (View()._homeController) View()._homeController->Owner().SetActive(true);
}

void StoreMainPageController::ShowContainerTime() {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!profile) return;
  View().UpdateProgressInfo();
  const auto* container = PlayFabManager::Instance()->PlayFabStore().GetItemFromInventory(
      profile->Progress.CurBMContainer.ContainerId);
  StopRoutines();
  if (container && container->Expiration)
    StartRoutine(CountDown(View().TimeTextRemain, *container->Expiration));
}

void StoreMainPageController::ShowSection(ShopTab tab) {
  Owner().SetActive(false);
  View()._backgroundCanvas->OnHideAllClick();
  ShopController& shop = *View()._shopController;
  shop.Owner().SetActive(true);
  shop.View().OnTabClickEvent.Raise(tab);
}

void StoreMainPageController::OnShopBackBtn() {
  Owner().SetActive(false);
  const Ref<SceneObject> previous = std::exchange(PreviousPage, nullptr);
  if (previous) return previous->SetActive(true);
  View()._homeController->Owner().SetActive(true);
  View()._backgroundCanvas->OnHomeShowClick();
}
