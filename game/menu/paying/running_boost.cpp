/*
 * Searches the player's inventory for the unexpired boost of the wanted kind that ends last. Each
 * item's kind comes from its catalogue record, so an item that has none is passed over.
 */
#include "game/menu/paying/running_boost.h"

#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"

const InventoryItem* RunningBoost(BoostTypes type) {
  const PlayFabStore& store = Own::Store();
  const InventoryItem* longest = nullptr;
  for (const InventoryItem& item : store.UserInventory()) {
    // Without an expiration, an item counts as over, so every candidate below has a date to
    // compare.
    const bool isOver = !item.Expiration || *item.Expiration <= store.UtcNow();
    if (item.ItemClass != "Boost" || isOver) continue;
    const auto boost = FindItem<BoostInitSettings>(item.ItemId);
    const bool fits = boost && (type == BoostTypes::Temp || boost->BoostType == type);
    if (fits && (!longest || item.Expiration > longest->Expiration)) longest = &item;
  }
  return longest;
}
