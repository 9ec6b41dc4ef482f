// All products that the game sells for real money: the items of the economy files that have the member
// "Money". A product has the same id as the catalogue item that the player receives for it.
#pragma once

#include "engine/base/ordered_map.h"
#include "services/store/store.h"

struct InAppPurchase {
  std::string ProductID;
  double Dollars = 0;  // the price in the store
  ProductType InAppType = ProductType::Consumable;
  int GoldValue = -1, CreditValue = -1;  // -1 unless the product consists of this currency only
  std::string StoreSpriteName;           // picture on its tile
  std::string TitleLocalizationKey;      // replaced with the store's title once the store has answered
  std::vector<std::string> PromoPlacements;
  bool IsPromo = false;  // sold in promotional offers

  // Empty until the store has answered.
  std::string Description, Price, FormattedPrice, CurrencyCode;
};

namespace InApps {

inline constexpr const char* kPrefix = "com.orvanta.inc.kestrunshooter.";  // common start of all product ids
// Returns the id without kPrefix, or an empty text if it doesn't start with that.
std::string ShortId(std::string_view productId);

using List = std::vector<std::shared_ptr<InAppPurchase>>;
const List& GOLD_INAPPS();  // this list and the next are sorted by value, smallest first
const List& CREDITS_INAPPS();
const List& ALL_INAPPS();
// Removes all other products, such as those that the catalogue has left out because of invalid data. Call
// this before using the lists.
void KeepOnly(const std::function<bool(const std::string& id)>& isOffered);
// For each promotional banner, the ids of the products that it sells.
OrderedMap<std::string, std::vector<std::string>> ByPlacement();
std::shared_ptr<InAppPurchase> Find(std::string_view productId);  // null if there is none

}
