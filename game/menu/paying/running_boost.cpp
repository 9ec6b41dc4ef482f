#include "game/menu/paying/running_boost.h"

#include "engine/ui/image.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/player_settings_storage.h"
#include "game/account/own.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/shop/store_main_page.h"

const InventoryItem* RunningBoost(BoostTypes type) {
  const PlayFabStore& store = Own::Store();
  const InventoryItem* longest = nullptr;
  for (const InventoryItem& item : store.UserInventory()) {
    const bool isOver = !item.Expiration || *item.Expiration <= store.UtcNow();
    if (item.ItemClass != "Boost" || isOver) continue;
    const auto boost = FindItem<BoostInitSettings>(item.ItemId);
    const bool fits = boost && (type == BoostTypes::Temp || boost->BoostType == type);
    if (fits && (!longest || item.Expiration > longest->Expiration)) longest = &item;
  }
  return longest;
}

// Returns 1 if the catalogue doesn't say how long the boost lasts.
static float ShareLeft(const InventoryItem& boost) {
  const double period = FindItem<BoostInitSettings>(boost.ItemId)->UsagePeriod.value_or(0);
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
  StopRoutines();
  if (!boost) return;
  View()._progress->fill = ShareLeft(*boost);
  StartRoutine(CountDown({}, *boost->Expiration, IfAlive(this, [this] { CheckBoostTime(); })));
}

void BoostsMainController::OnMoveToBoosts() {
  View()._menuHUD->OnBtnStoreClick();
  MenuPages::Of(*this)->Find<StoreMainPageController>()->View().OnBtnSectionClick(ShopTab::Boosts);
}
