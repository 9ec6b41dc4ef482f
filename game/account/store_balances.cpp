// Balances, statistics and the inventory.
#include "game/account/playfab_manager.h"
#include "game/account/requests.h"

using requests::Answer;
using requests::Backend;

void PlayFabStore::CommitStatistics(const std::string& key, int value) {
  // Changes the local value and sends nothing to the server.
  statistics.Set(key, value);
}

// --- balances ---

void PlayFabStore::TakeBalance(const std::string& code, int balance) {
  // Expects the new total, not a difference. The callers raise OnVirtualCurrencyChanged
  // themselves, so that they can choose the moment.
  userVirtualCurrency->Set(code, balance);
  if (playerSettings) playerSettings->Currency = userVirtualCurrency;
  CheckCurrency();
}

void PlayFabStore::OnVirtualCurrencyChangingCallbackFailed(const BackendError& error) {
  requests::LogError("PlayFabStore::OnVirtualCurrencyChangingCallbackFailed", error);
  OnVirtualCurrencyChangingFailed.Raise(error.Text());
}

void PlayFabStore::CommitAndPushCurrency(const std::string& currency, int amount, Callback onSuccess) {
  // An amount of 0 returns without a request, and onSuccess isn't called. The same holds for the
  // unknown currency below.
  if (amount == 0) return;
  if (!playerSettings || !playerSettings->Currency->Contains(currency)) {
    Log::Warning("PlayFabStore.CommitCurrency() can not commit currency.");
    return;
  }
  const char* done = amount > 0 ? "PlayFabStore::AddUserVirtualCurrency currency added! Balance = "
                                : "PlayFabStore::SubtractUserVirtualCurrency currency subtracted! Balance = ";
  const auto changed = IfAlive(this, [this, done, onSuccess](const BalanceAnswer& answer) {
    Log::Write(done + std::to_string(answer.balance));
    // The local balance changes only now, to the total the server reports. With 200 coins and an
    // amount of -50, the request subtracts 50, the answer says 150, and 150 is stored.
    TakeBalance(answer.code, answer.balance);
    Answer(onSuccess);
    OnVirtualCurrencyChanged.Raise(answer.code);
  });
  const auto failed =
      IfAlive(this, [this](const BackendError& error) { OnVirtualCurrencyChangingCallbackFailed(error); });
  if (amount > 0) {
    Backend().AddCurrency(currency, amount, changed, failed);
  } else {
    // The direction lies in the choice of call, so the amount is passed as a positive number.
    Backend().SubtractCurrency(currency, -amount, changed, failed);
  }
}

void PlayFabStore::GetUserVirtualCurrency(Callback onSuccess, Callback onFail) {
  const auto loaded = [this, onSuccess](const PlayerDataAnswer& answer) {
    Log::Write("PlayFabStore::GetUserVirtualCurrency Got user virtual currency:");
    // Currencies that are missing from the answer disappear instead of keeping an old balance.
    // After a failed request this doesn't run.
    userVirtualCurrency->Clear();
    for (const auto& [code, amount] : answer.balances) {
      TakeBalance(code, amount);
      Log::Write("    " + code + " = " + std::to_string(amount));
    }
    // A second loop, so that a listener reading several currencies finds all of them already
    // updated.
    for (const auto& [code, amount] : answer.balances) OnVirtualCurrencyChanged.Raise(code);
    Answer(onSuccess);
  };
  const auto failed = [this, onFail](const BackendError& error) {
    OnPlayFabCallbackError(error);
    Answer(onFail);
  };
  Backend().PlayerData(PlayerDataParts::Balances, IfAlive(this, loaded), IfAlive(this, failed));
}

// --- items ---

void PlayFabStore::PurchasePlayFabItem(const std::string& itemID, const std::string& currency, int price,
                                       Callback onSuccess, Else onFail) {
  // Also refuses every item while the catalogue isn't loaded. Neither callback runs in that case.
  if (!HasItemInCatalog(itemID))
    return Log::Warning(itemID + " isn't in the catalogue, so it can't be bought");
  // Copies the arguments, because the answer arrives after the caller's strings may be gone.
  const auto bought = [=, this](const std::vector<InventoryItem>& granted) {
    // The inventory may not have been loaded yet, so it starts empty here.
    if (!userInventory) userInventory.emplace();
    const auto isKnown = [&](const InventoryItem& item) {
      return !granted.empty() && item.ItemInstanceId == granted.front().ItemInstanceId;
    };
    // If the player pressed twice, the second answer contains the same instance and cost nothing.
    if (std::any_of(userInventory->begin(), userInventory->end(), isKnown)) return Answer(onSuccess);
    // The answer holds items but no balance, so the new total is worked out locally and kept at 0
    // or above. With a price of 100, a balance of 120 becomes 20, and a balance of 80 becomes 0
    // instead of -20.
    TakeBalance(currency, std::max(0, userVirtualCurrency->Get(currency) - price));
    // Listeners run before the item is in the inventory. Those that need the item should wait for
    // OnInventoryChanged.
    OnVirtualCurrencyChanged.Raise(currency);
    Log::Write("PlayFabStore::PurchasePlayFabItem item " + itemID + " added!");
    // Added before onSuccess, so that the callback can already find the item.
    userInventory->insert(userInventory->end(), granted.begin(), granted.end());
    Answer(onSuccess);
    OnInventoryChanged.Raise();
  };
  const auto failed = [this, onFail](const BackendError& error) {
    OnNotGranted(error);
    Answer(onFail, error);
    OnVirtualCurrencyChangingCallbackFailed(error);
  };
  Backend().Purchase(itemID, currency, price, CatalogName, IfAlive(this, bought), IfAlive(this, failed));
}

// Leaves userInventory unchanged: the next load brings the new counts.
void PlayFabStore::ConsumePlayFabItem(const std::string& itemInstance, int count, Callback onSuccess) {
  const auto consumed = [this, itemInstance, onSuccess](const Done&) {
    Log::Write("PlayFabStore::ConsumePlayFabItem item " + itemInstance + " consumed!");
    Answer(onSuccess);
    OnInventoryChanged.Raise();
  };
  // Uses the currency failure event, although consuming an item changes no balance here.
  const auto failed = [this](const BackendError& error) { OnVirtualCurrencyChangingCallbackFailed(error); };
  Backend().Consume(itemInstance, count, IfAlive(this, consumed), IfAlive(this, failed));
}

namespace {

// Returns the first match, or null for an empty ID or a list that isn't loaded. The pointer leads
// into the vector, so don't keep it: adding a purchase or replacing the list can invalidate it.
template <class Item>
const Item* FindById(const std::optional<std::vector<Item>>& items, const std::string& itemId) {
  if (!items || itemId.empty()) return nullptr;
  const auto found =
      std::find_if(items->begin(), items->end(), [&](const Item& item) { return item.ItemId == itemId; });
  return found == items->end() ? nullptr : &*found;
}

}

bool PlayFabStore::HasItemInCatalog(const std::string& itemId) const {
  return GetItemFromCatalog(itemId) != nullptr;
}
const CatalogItem* PlayFabStore::GetItemFromCatalog(const std::string& itemId) const {
  return FindById(catalogItems, itemId);
}
bool PlayFabStore::HasItemInInventoty(const std::string& itemId) const {
  return GetItemFromInventory(itemId) != nullptr;
}
// Items that expire are ignored from then on, even before the next load.
const InventoryItem* PlayFabStore::GetItemFromInventory(const std::string& itemId) const {
  const InventoryItem* item = FindById(userInventory, itemId);
  // An item without an expiry date doesn't expire. One whose time is exactly now is already over.
  const bool isOver = item && item->Expiration && *item->Expiration <= UtcNow();
  return isOver ? nullptr : item;
}

const std::vector<InventoryItem>& PlayFabStore::UserInventory() const {
  // Static, so that the returned reference stays valid when no inventory is loaded. Callers can't
  // tell that case from an empty inventory.
  static const std::vector<InventoryItem> nothing;
  return userInventory ? *userInventory : nothing;
}
void PlayFabStore::SetUserInventory(std::vector<InventoryItem> inventory) {
  // Replaces the whole list and raises no event, and pointers from GetItemFromInventory become
  // invalid.
  userInventory = std::move(inventory);
}
