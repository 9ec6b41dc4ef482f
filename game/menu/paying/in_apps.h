// All products that the game sells for real money: the economy's items that have the member "Money". Each id
// is also that of the catalogue's item that a purchase grants.
#pragma once

#include "engine/base/ordered_map.h"
#include "services/store/store.h"

struct InAppPurchase {
  std::string ProductID;
  double Dollars = 0;  // what the store asks for it
  ProductType InAppType = ProductType::Consumable;
  int GoldValue = -1, CreditValue = -1;  // -1: none, or not alone
  std::string StoreSpriteName;           // of its tile
  std::string TitleLocalizationKey;      // the store's own title once it has answered
  std::vector<std::string> PromoPlacements;
  bool IsPromo = false;  // sold by offers

  // Empty until the store has answered.
  std::string Description, Price, FormattedPrice, CurrencyCode;
};

namespace InApps {

inline constexpr const char* kPrefix = "com.orvanta.inc.kestrunshooter.";  // of each id
std::string ShortId(std::string_view productId);  // without it; empty for a stranger's

using List = std::vector<std::shared_ptr<InAppPurchase>>;
const List& GOLD_INAPPS();  // the smallest first, here and below
const List& CREDITS_INAPPS();
const List& ALL_INAPPS();
// Before anybody asks for them: the catalogue may lack what a fault has spoilt.
void KeepOnly(const std::function<bool(const std::string& id)>& isOffered);
OrderedMap<std::string, std::vector<std::string>> ByPlacement();  // the ids that each banner sells
std::shared_ptr<InAppPurchase> Find(std::string_view productId);  // or none

}
