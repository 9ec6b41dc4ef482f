// Purchases with Golds and Credits, using up items, and purchases made in the device's store.
#include "engine/base/text.h"
#include "services/backend/grants.h"

namespace {

bool Expires(const CatalogItem& item) {
  return item.Consumption && item.Consumption->usagePeriod.value_or(0) > 0;
}

Json Purchase(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("item"));
  const std::string code = call.arguments.Text("code");
  const auto* price = item.VirtualCurrencyPrices.Find(code);
  if (!price || *price == 0 || static_cast<int>(*price) != call.arguments.Int("price", 0, INT_MAX)) {
    Refuse(BackendError::kRefused, "The price has changed");
  }
  if (!Expires(item)) {
    // A game that didn't get the answer repeats the request: return what it has paid for.
    if (const auto owned = call.player.Owned(item.ItemId)) return std::vector{*owned};
  }
  if (IsBlackMarket(item)) {  // a player holds one at a time; only a different one can replace it
    const auto held = OpenBlackMarket(call);
    if (held && held->ItemId == item.ItemId) Refuse(BackendError::kRefused, "The player has these goods");
    CloseBlackMarket(call);
  }
  call.player.Pay(code, *price);
  std::optional<DateTime> end;
  if (Expires(item)) end = call.server.clock.Utc() + TimeSpan::FromSeconds(*item.Consumption->usagePeriod);
  return std::vector{call.player.AddInstance(item, end)};
}

// Only containers can be used up: other items record what the player owns, or when something is available
// again. Succeeds without doing anything if the item has expired in the meantime.
Json Consume(Call& call) {
  call.arguments.Int("count", 1, 1000);
  const std::string id = call.arguments.Text("itemInstance");
  for (const InventoryItem& item : call.player.Inventory()) {
    if (item.ItemInstanceId != id) continue;
    if (KindOf(call.server.Item(item.ItemId)) != ItemKind::Container)
      Refuse(BackendError::kRefused, "The item can't be used up");
    call.player.RemoveInstance(id);
  }
  return nullptr;
}

// If the same player repeats the request, it succeeds again, so that the purchase can finally be confirmed to
// the store. Requests by other players are refused.
Json GrantStorePurchase(Call& call) {
  const CatalogItem& item = call.server.Item(call.arguments.Text("product"));
  if (!item.ItemId.starts_with(call.server.economy.rules.productPrefix)) {
    Refuse(BackendError::kRefused, "The store doesn't sell this item");
  }
  const std::string transaction = call.arguments.Text("transaction");
  if (transaction.empty() || call.arguments.Text("receipt", 64 * 1024).empty()) {
    Refuse(BackendError::kInvalidParameters, "A purchase without a receipt");
  }
  auto known =
      call.server.data.Read("SELECT account, product FROM receipts WHERE transaction_id = ?", transaction);
  if (known.Next()) {
    if (known.Text(0) != call.player.Id() || known.Text(1) != item.ItemId) {
      Refuse(BackendError::kGrantedToAnother, "The purchase belongs to another player");
    }
    return nullptr;
  }
  call.server.data.Run("INSERT INTO receipts VALUES (?, ?, ?)", transaction, call.player.Id(), item.ItemId);
  Grant(call, item);
  return nullptr;
}

}

std::optional<Price> FirstPrice(const CatalogItem& item) {
  for (const auto& [code, amount] : item.VirtualCurrencyPrices) {
    if (amount > 0) return Price{code, static_cast<int>(amount)};
  }
  return {};
}

void CheckShownPrice(Call& call, const CatalogItem& item) {
  const int shown = call.arguments.Has("price") ? call.arguments.Int("price", 0, INT_MAX) : -1;
  const auto price = FirstPrice(item);
  if (shown >= 0 && shown != (price ? price->amount : 0))
    Refuse(BackendError::kRefused, "The price has changed");
}

void AddPurchaseOperations(Operations& operations) {
  operations["Purchase"] = {Purchase};
  operations["Consume"] = {Consume};
  operations["GrantStorePurchase"] = {GrantStorePurchase};
}
