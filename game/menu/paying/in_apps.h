// All products that the game sells for real money. Each id is also that of the catalogue's item that a
// purchase grants.
#pragma once

#include "engine/base/ordered_map.h"
#include "services/store/store.h"

struct InAppPurchase {
  enum class InAppCategory { Coins, Credits, Packs, Boosts, Skins };

  std::string ProductID;
  InAppCategory Category = InAppCategory::Coins;
  ProductType InAppType = ProductType::Consumable;
  int GoldValue = -1, CreditValue = -1;  // -1: none
  std::string StoreSpriteName;           // of its tile; empty for what is sold by offers
  std::string TitleLocalizationKey;      // the store's own title once it has answered
  std::vector<std::string> PromoPlacements;
  bool IsPromo = false;  // sold by offers

  // Empty until the store has answered.
  std::string Description, Price, FormattedPrice, CurrencyCode;
};

namespace InApps {

inline constexpr const char* kPrefix = "com.orvanta.inc.kestrunshooter.";  // of each id

using List = std::vector<std::shared_ptr<InAppPurchase>>;
const List& GOLD_INAPPS();  // the smallest first, here and below
const List& CREDITS_INAPPS();
const List& ALL_INAPPS();
OrderedMap<std::string, std::vector<std::string>> ByPlacement();  // the ids that each banner sells
std::shared_ptr<InAppPurchase> Find(std::string_view productId);  // or none

}
