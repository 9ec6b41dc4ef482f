/*
 * Fills the store's first page when it is enabled: supply counts, a hint that depends on
 * tournament play, and the countdown for the black market's container. The countdown is set up
 * again after each load of the player's data. When it ends, or when enabling finds no time to
 * show, the black market is told to preload.
 */
#include "game/menu/shop/store_main_page.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/shop/black_market.h"

static void Show(const DataItemInfo& counter, int count) {
  counter.Text->text = ToText(count);
  counter.Available->SetActive(count > 0);
  counter.Unavailable->SetActive(count == 0);
}

void StoreMainPageView::UpdateProgressInfo() {
  const auto profile = Own::Profile();
  if (!profile) return;
  Show(parts, profile->Progress.Parts);
  Show(weaponKits, profile->Progress.WeaponKits);
  Show(armorKits, profile->Progress.ArmorKits);
}

void StoreMainPageController::_OnEnable() {
  StoreMainPageView& view = View();
  view.OnBtnSectionClickEvent.Hear(this, &StoreMainPageController::ShowSection);
  Owner().Root().Get<PlayerSettingsStorage>()->OnDataLoaded.Hear(this,
                                                                 &StoreMainPageController::ShowContainerTime);
  const bool tournament = Own::IsInTournament();
  view.CareerHint->SetActive(!tournament);
  view.TournamentHint->SetActive(tournament);
  ShowContainerTime();
  // ShowContainerTime clears the text before it looks for an expiration. If the container is
  // missing or has none, the text stays empty and new items are requested here.
  if (View().TimeTextRemain->text.empty()) ChangeContainer();
}

void StoreMainPageController::ShowContainerTime() {
  const auto profile = Own::Profile();
  if (!profile) return;
  View().UpdateProgressInfo();
  const auto* container = Own::Store().GetItemFromInventory(profile->Progress.CurBMContainer.ContainerId);
  // Without this, a second data load would leave two countdowns writing to the same text.
  StopRoutines();
  View().TimeTextRemain->text.clear();
  if (container && container->Expiration)
    StartRoutine(CountDown(View().TimeTextRemain, *container->Expiration,
                           IfAlive(this, [this] { ChangeContainer(); })));
}

// The black market's items change while the menu is open. Once the new ones have loaded, their time is shown.
void StoreMainPageController::ChangeContainer() {
  View()._shopController->View()._blackMarketController->Preload();
}

void StoreMainPageController::ShowSection(ShopTab tab) {
  ShopController& shop = *View()._shopController;
  // Comes before the event, because a page that subscribes on enabling, as this one does, would
  // miss an earlier one.
  shop.Owner().SetActive(true);
  shop.View().OnTabClickEvent.Raise(tab);
}
