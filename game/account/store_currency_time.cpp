// Balances, statistics, the inventory and the server's time.
#include "engine/base/clock.h"
#include "game/account/playfab_manager.h"
#include "game/account/purchases/purchase_context.h"
#include "game/account/requests.h"

using requests::Answer;
using requests::Backend;

void PlayFabStore::CommitStatistics(const std::string& key, int value) {
  statistics.Set(key, value);
}

// --- balances ---

void PlayFabStore::TakeBalance(const std::string& code, int balance) {
  userVirtualCurrency->Set(code, balance);
  if (playerSettings) playerSettings->Currency = userVirtualCurrency;
  CheckCurrency();
}

void PlayFabStore::OnVirtualCurrencyChangingCallbackFailed(const BackendError& error) {
  requests::LogError("PlayFabStore::OnVirtualCurrencyChangingCallbackFailed", error);
  OnVirtualCurrencyChangingFailed.Raise(error.Text());
}

void PlayFabStore::CommitAndPushCurrency(const std::string& currency, int amount, Callback onSuccess) {
  if (amount == 0) return;
  if (!playerSettings || !playerSettings->Currency->Contains(currency)) {
    Log::Warning("PlayFabStore.CommitCurrency() can not commit currency.");
    return;
  }
  const char* done = amount > 0 ? "PlayFabStore::AddUserVirtualCurrency currency added! Balance = "
                                : "PlayFabStore::SubtractUserVirtualCurrency currency subtracted! Balance = ";
  const auto changed = IfAlive(this, [this, done, onSuccess](const BalanceAnswer& answer) {
    Log::Write(done + std::to_string(answer.balance));
    TakeBalance(answer.code, answer.balance);
    Answer(onSuccess);
    OnVirtualCurrencyChanged.Raise(answer.code);
  });
  const auto failed =
      IfAlive(this, [this](const BackendError& error) { OnVirtualCurrencyChangingCallbackFailed(error); });
  if (amount > 0) {
    Backend().AddCurrency(currency, amount, changed, failed);
  } else {
    Backend().SubtractCurrency(currency, -amount, changed, failed);
  }
}

void PlayFabStore::GetUserVirtualCurrency(Callback onSuccess, Callback onFail) {
  const auto loaded = [this, onSuccess](const PlayerDataAnswer& answer) {
    Log::Write("PlayFabStore::GetUserVirtualCurrency Got user virtual currency:");
    userVirtualCurrency->Clear();
    for (const auto& [code, amount] : answer.balances) {
      TakeBalance(code, amount);
      Log::Write("    " + code + " = " + std::to_string(amount));
    }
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
  if (!HasItemInCatalog(itemID))
    return Log::Warning(itemID + " isn't in the catalogue, so it can't be bought");
  const auto bought = [=, this](const std::vector<InventoryItem>& granted) {
    if (!userInventory) userInventory.emplace();
    const auto isKnown = [&](const InventoryItem& item) {
      return !granted.empty() && item.ItemInstanceId == granted.front().ItemInstanceId;
    };
    // If the player pressed twice, the second answer contains the same instance and cost nothing.
    if (std::any_of(userInventory->begin(), userInventory->end(), isKnown)) return Answer(onSuccess);
    TakeBalance(currency, std::max(0, userVirtualCurrency->Get(currency) - price));
    OnVirtualCurrencyChanged.Raise(currency);
    Log::Write("PlayFabStore::PurchasePlayFabItem item " + itemID + " added!");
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
  const auto failed = [this](const BackendError& error) { OnVirtualCurrencyChangingCallbackFailed(error); };
  Backend().Consume(itemInstance, count, IfAlive(this, consumed), IfAlive(this, failed));
}

namespace {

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
  const bool isOver = item && item->Expiration && *item->Expiration <= UtcNow();
  return isOver ? nullptr : item;
}

const std::vector<InventoryItem>& PlayFabStore::UserInventory() const {
  static const std::vector<InventoryItem> nothing;
  return userInventory ? *userInventory : nothing;
}
void PlayFabStore::SetUserInventory(std::vector<InventoryItem> inventory) {
  userInventory = std::move(inventory);
}

// --- the server's time ---

namespace {

constexpr double kClockWasSet = 2;  // seconds; smaller changes are ignored

TimeSpan SinceStart() {
  return TimeSpan::FromSeconds(Clock::Shared().RealSeconds());
}
// The date when the game started, by the computer's clock. Changes if that is set, and when the computer
// sleeps.
DateTime DateOfStart() {
  return Clock::Shared().Utc() - SinceStart();
}
DateTime knownDateOfStart;  // when the server was asked for the time that it last told
// The computer's time if nobody had set its clock since then.
DateTime SteadyUtc() {
  return knownDateOfStart + SinceStart();
}

// Services on this computer use its clock, and only the server knows how long the computer has slept.
Routine AskAgainWhenClockWasSet() {
  for (;; co_await RealSeconds(1)) {
    const double change = (DateOfStart() - knownDateOfStart).TotalSeconds();
    PlayFabManager& backend = *PlayFabManager::Instance();
    if (std::abs(change) >= kClockWasSet && backend.CanGetTime()) backend.GetTime();
  }
}

}

bool PlayFabStore::GetPlayFabTime(Callback onSuccess) {
  if (timeIsUpdating || !Backend().SignedIn()) return false;
  timeIsUpdating = true;
  const auto answered = [this, onSuccess, asked = SinceStart(),
                         dateOfStart = DateOfStart()](const DateTime& time) {
    // The server read its clock between the request and the answer. Change the old estimate no more than that
    // requires: otherwise, countdowns could jump back.
    const DateTime known = UtcNow();
    knownDateOfStart = dateOfStart;
    OnServerTime(time);
    localDateTimeDiffUtc = std::clamp(known, time, time + (SinceStart() - asked)) - SteadyUtc();
    Answer(onSuccess);
    OnGetTimeChanged.Raise();
  };
  const auto failed = [this](const BackendError& error) {
    timeIsUpdating = false;
    requests::LogError("PlayFabStore::OnGetTimeChangingCallbackFailed", error);
    OnGetTimeChangingFailed.Raise(error.Text());
  };
  Backend().ServerTime(IfAlive(this, answered), IfAlive(this, failed));
  return true;
}

// Both differences ignore time zones: the device's local time plus localDateTimeDiff is the server's UTC.
void PlayFabStore::OnServerTime(DateTime time) {
  if (serverDateTime == DateTime()) StartRoutine(AskAgainWhenClockWasSet());
  timeIsUpdating = false;
  serverDateTime = time;
  localDateTimeDiff = time - Clock::Shared().Local();
  localDateTimeDiffUtc = time - SteadyUtc();
}

// Once the server has told the time, setting the computer's clock doesn't change this.
DateTime PlayFabStore::UtcNow() const {
  return serverDateTime == DateTime() ? Clock::Shared().Utc() : SteadyUtc() + localDateTimeDiffUtc;
}

void PlayFabStore::WhenPaused(bool paused) {
  const bool isPurchasing =
      OrvantaPurchaseContext::IsAlive() && OrvantaPurchaseContext::Instance()->IsPurchasing();
  if (paused || isPurchasing) return;
  GetPlayFabTime([] { Log::Write("PlayFabStore.WhenPaused() the server time was refreshed"); });
}
