// A player's balances, items, statistics and stored texts, as requests read and change them.
#pragma once

#include "services/backend/records.h"

struct BackendState;  // services/backend/call.h

// The account that a request works on. Reads and writes the database within the request's transaction.
class BackendPlayer {
 public:
  BackendPlayer(BackendState& server, std::string id) : server_(server), id_(std::move(id)) {}
  const std::string& Id() const { return id_; }

  int Balance(const std::string& code) const;
  void Credit(const std::string& code, std::int64_t amount);  // up to the highest possible balance
  // Returns false, and changes nothing, if the balance is too low.
  bool TryPay(const std::string& code, std::int64_t amount);
  void Pay(const std::string& code, std::int64_t amount);  // refuses the request if the balance is too low

  // User data, which the player's game also reads and writes. Change() calls `change` with the record, stores
  // the record, and returns the function's result.
  std::optional<std::string> UserData(const std::string& key) const;
  void SetUserData(const std::string& key, const std::string& text);
  template <class Record>
  Record Read(const char* key) const;
  template <class Record, class F>
  auto Change(const char* key, F change);

  // Only items that haven't expired.
  std::vector<InventoryItem> Inventory() const;
  std::optional<InventoryItem> Owned(const std::string& itemId) const;
  InventoryItem AddInstance(const CatalogItem& item, std::optional<DateTime> expiration = {});
  void SetExpiration(const std::string& instanceId, DateTime expiration);
  void RemoveInstance(const std::string& instanceId);

  int Statistic(const std::string& name) const;  // 0 if there is none
  std::vector<StatisticValue> Statistics() const;
  void SetStatistic(const std::string& name, int value);

  // Numbers and texts that are never sent to a game: due rewards, the last daily bonus, tournament wins, …
  std::int64_t Private(const char* name, std::int64_t otherwise = 0) const;
  void SetPrivate(const char* name, std::int64_t value);
  std::string PrivateText(const char* name) const;
  void SetPrivateText(const char* name, std::string_view value);

 private:
  BackendState& server_;
  std::string id_;
};

// The last level that the player was rewarded for. Starts with the level of the first stored profile.
inline constexpr const char* kRewardedLevel = "rewardedLevel";

inline constexpr const char* kTournamentWins = "tournamentWins";  // see WinsForSkins
inline constexpr const char* kPaidSlots = "slots";  // number by consumable, like the user data "Slots"
inline constexpr const char* kRenamed = "renamed";  // set once the free change of name is used up

template <class Record>
Record BackendPlayer::Read(const char* key) const {
  const auto text = UserData(key);
  return text ? ReadJson<Record>(*text, key).value_or(Record{}) : Record{};
}

template <class Record, class F>
auto BackendPlayer::Change(const char* key, F change) {
  Record record = Read<Record>(key);
  if constexpr (std::is_void_v<decltype(change(record))>) {
    change(record);
    SetUserData(key, JsonText(record));
  } else {
    auto result = change(record);
    SetUserData(key, JsonText(record));
    return result;
  }
}
