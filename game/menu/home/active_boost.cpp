/*
 * Shows whether the chosen boost is running and how much of its time is left. CheckBoostTime does
 * this on enabling, after the player's data loads and when the countdown ends, so it must bear
 * being repeated.
 */
#include "game/menu/home/active_boost.h"

#include "engine/ui/image.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/player_settings_storage.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/paying/running_boost.h"
#include "game/menu/shop/store_main_page.h"

// Returns 1 if the catalogue doesn't say how long the boost lasts.
static float ShareLeft(const InventoryItem& boost) {
  const double period = FindItem<BoostInitSettings>(boost.ItemId)->UsagePeriod.value_or(0);
  // With a period of 3600 seconds and 900 left, this gives 0.25.
  return period > 0 ? static_cast<float>(TimeLeft(*boost.Expiration).TotalSeconds() / period) : 1;
}

void BoostsMainController::_OnEnable() {
  Owner().Root().Get<PlayerSettingsStorage>()->OnDataLoaded.Hear(this, &BoostsMainController::CheckBoostTime);
  CheckBoostTime();
}

void BoostsMainController::CheckBoostTime() {
  const InventoryItem* boost = RunningBoost(View()._boostType);
  View()._active->SetActive(boost);
  View()._inactive->SetActive(!boost);
  // Ends the countdown of an earlier check, otherwise several would run side by side.
  StopRoutines();
  if (!boost) return;
  View()._progress->fill = ShareLeft(*boost);
  StartRoutine(CountDown({}, *boost->Expiration, IfAlive(this, [this] { CheckBoostTime(); })));
}

void BoostsMainController::OnMoveToBoosts() {
  View()._menuHUD->OnBtnStoreClick();
  MenuPages::Of(*this)->Find<StoreMainPageController>()->View().OnBtnSectionClick(ShopTab::Boosts);
}
