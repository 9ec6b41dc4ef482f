// Turns the catalogue's packs into offers for the store's pages.
#pragma once

#include "game/menu/parts/shop_items_data.h"

std::shared_ptr<ShopItemsData> OfferOf(const PackInitSettings& pack);  // includes the pack's contents

// Finds a pack by its id. Some packs only list what a page shows: "MainMenuPack" lists the featured packs.
const PackInitSettings* FindPack(const std::string& id);
// The packs listed by "MainMenuPack", except those that can only be bought once and are already owned.
std::vector<std::shared_ptr<ShopItemsData>> FeaturedPacks();

// Shows the first featured pack that contains the item. Does nothing if there is none.
void ShowPackWith(const std::string& itemId);
