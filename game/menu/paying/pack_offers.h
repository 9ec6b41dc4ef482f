// Packs as the store offers them.
#pragma once

#include "game/menu/paying/shop_items_data.h"

std::shared_ptr<ShopItemsData> OfferOf(const PackInitSettings& pack);  // with what it holds

// The catalogue's lists of what a page shows: "MainMenuPack" names the packs of the carousel.
const PackInitSettings* FindPack(const std::string& id);
std::vector<std::shared_ptr<ShopItemsData>> FeaturedPacks();  // without those that he can have no more

// Shows the first featured pack that holds the item, if there is one.
void ShowPackWith(const std::string& itemId);
