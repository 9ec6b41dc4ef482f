/*
 * Goes through the inventory once and keeps the matching boost that expires last.
 */
#include "game/menu/shop/running_boost.h"

#include "game/backend/catalogue/find_item.h"

const InventoryItem* RunningBoost(BoostTypes type) {
  const PlayFabStore& store = PlayFabManager::Instance()->PlayFabStore();
  const InventoryItem* longest = nullptr;
  for (const InventoryItem& item : store.UserInventory()) {
    // Boosts without an expiration count as over, so the comparison below always has two dates. If
    // two end together, the first one found stays.
    const bool isOver = !item.Expiration || *item.Expiration <= store.UtcNow();
    if (item.ItemClass != "Boost" || isOver) continue;
    const auto boost = FindItem<BoostInitSettings>(item.ItemId);
    const bool fits = boost && (type == BoostTypes::Temp || boost->BoostType == type);
    if (fits && (!longest || item.Expiration > longest->Expiration)) longest = &item;
  }
  return longest;
}
