/*
 * Turns each call into SQL statements on the rows of one account. The object keeps no copy of any
 * value, so methods that build on others, such as paying on the balance or finding an item on the
 * inventory, read the database again. A missing row counts as zero or empty, and the setters for
 * keyed values insert or overwrite, so nothing has to be created for a new account first.
 */
#include "services/backend/player.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "services/backend/call.h"

namespace {

// Must stay below INT_MAX (2,147,483,647), because Balance() returns an int.
constexpr std::int64_t kHighestBalance = 2'000'000'000;

}

int BackendPlayer::Balance(const std::string& code) const {
  auto row = server_.data.Read("SELECT amount FROM balances WHERE account = ? AND code = ?", id_, code);
  return row.Next() ? row.Int(0) : 0;
}

void BackendPlayer::Credit(const std::string& code, std::int64_t amount) {
  // Adds in 64 bits before clamping: 1,999,999,900 plus 500 is stored as 2,000,000,000. A negative
  // amount takes away, but never below 0.
  const std::int64_t balance = std::clamp<std::int64_t>(Balance(code) + amount, 0, kHighestBalance);
  server_.data.Run(
      "INSERT INTO balances VALUES (?, ?, ?) ON CONFLICT (account, code) DO UPDATE SET amount = "
      "excluded.amount",
      id_, code, balance);
}

bool BackendPlayer::TryPay(const std::string& code, std::int64_t amount) {
  // A negative price has to fail here, since negating it below would add to the balance. A price
  // of 0 succeeds without a write.
  if (amount < 0 || Balance(code) < amount) return false;
  if (amount > 0) Credit(code, -amount);
  return true;
}

void BackendPlayer::Pay(const std::string& code, std::int64_t amount) {
  if (!TryPay(code, amount)) Refuse(BackendError::kRefused, "Not enough " + code);
}

std::optional<std::string> BackendPlayer::UserData(const std::string& key) const {
  auto row = server_.data.Read("SELECT text FROM user_data WHERE account = ? AND key = ?", id_, key);
  // Tells a key that was never stored from one that holds an empty text.
  if (!row.Next()) return {};
  return row.Text(0);
}

void BackendPlayer::SetUserData(const std::string& key, const std::string& text) {
  server_.data.Run(
      "INSERT INTO user_data VALUES (?, ?, ?) ON CONFLICT (account, key) DO UPDATE SET text = excluded.text",
      id_, key, text);
}

std::vector<InventoryItem> BackendPlayer::Inventory() const {
  std::vector<InventoryItem> items;
  // Expired rows stay in the table and are only left out here. An item whose time equals the
  // current one is already expired.
  auto rows = server_.data.Read(
      "SELECT id, item, class, expires FROM inventory WHERE account = ? AND (expires IS NULL OR expires > ?) "
      "ORDER BY id",
      id_, server_.Now());
  while (rows.Next()) {
    InventoryItem item{rows.Text(1), rows.Text(0), rows.Text(2), {}};
    if (!rows.IsNull(3)) item.Expiration = DateTime::FromUnixSeconds(rows.Number(3));
    items.push_back(std::move(item));
  }
  return items;
}

std::optional<InventoryItem> BackendPlayer::Owned(const std::string& itemId) const {
  // The list is sorted by id, so the oldest of several instances is returned.
  for (InventoryItem& item : Inventory()) {
    if (item.ItemId == itemId) return std::move(item);
  }
  return {};
}

InventoryItem BackendPlayer::AddInstance(const CatalogItem& item, std::optional<DateTime> expiration) {
  // The first digits are a counter, so that instances are listed in the order they were added.
  const auto number = Private("instances") + 1;
  // Stored at once, and not lowered when items are removed, so that a number isn't given out
  // twice.
  SetPrivate("instances", number);
  // Number 7 gives "00000007" and 12 random hex digits. Each account counts for itself, so the
  // random part keeps the ids of different players apart.
  InventoryItem instance{item.ItemId, Format("{0:D8}", number) + Crypto::ToHex(Crypto::RandomBytes(6)),
                         item.ItemClass, expiration};
  // Stays empty for durable items, which Inventory() then finds as NULL.
  std::optional<double> expires;
  if (expiration) expires = expiration->UnixSeconds();
  server_.data.Run("INSERT INTO inventory VALUES (?, ?, ?, ?, ?)", instance.ItemInstanceId, id_, item.ItemId,
                   item.ItemClass, expires);
  return instance;
}

void BackendPlayer::SetExpiration(const std::string& instanceId, DateTime expiration) {
  // The account is checked too, so the id of another player's item changes nothing.
  server_.data.Run("UPDATE inventory SET expires = ? WHERE id = ? AND account = ?", expiration.UnixSeconds(),
                   instanceId, id_);
}

void BackendPlayer::RemoveInstance(const std::string& instanceId) {
  server_.data.Run("DELETE FROM inventory WHERE id = ? AND account = ?", instanceId, id_);
}

int BackendPlayer::Statistic(const std::string& name) const {
  auto row = server_.data.Read("SELECT value FROM statistics WHERE account = ? AND name = ?", id_, name);
  return row.Next() ? row.Int(0) : 0;
}

std::vector<StatisticValue> BackendPlayer::Statistics() const {
  std::vector<StatisticValue> all;
  auto rows = server_.data.Read("SELECT name, value FROM statistics WHERE account = ?", id_);
  while (rows.Next()) all.push_back({rows.Text(0), rows.Int(1)});
  return all;
}

void BackendPlayer::SetStatistic(const std::string& name, int value) {
  // Writing the same value again keeps the time in "since". Only a different value sets it to now.
  server_.data.Run(
      "INSERT INTO statistics VALUES (?, ?, ?, ?) ON CONFLICT (account, name) DO UPDATE SET "
      "since = CASE WHEN value = excluded.value THEN since ELSE excluded.since END, value = excluded.value",
      id_, name, value, server_.Now());
}

std::int64_t BackendPlayer::Private(const char* name, std::int64_t otherwise) const {
  auto row = server_.data.Read("SELECT value FROM private WHERE account = ? AND name = ?", id_, name);
  // A stored 0 is returned as it is: `otherwise` only replaces a missing row.
  return row.Next() ? row.Int64(0) : otherwise;
}

void BackendPlayer::SetPrivate(const char* name, std::int64_t value) {
  server_.data.Run("INSERT OR REPLACE INTO private VALUES (?, ?, ?)", id_, name, value);
}

std::string BackendPlayer::PrivateText(const char* name) const {
  auto row = server_.data.Read("SELECT value FROM private WHERE account = ? AND name = ?", id_, name);
  return row.Next() ? row.Text(0) : std::string();
}

// Shares its table with SetPrivate(), so a name should hold either a number or a text.
void BackendPlayer::SetPrivateText(const char* name, std::string_view value) {
  server_.data.Run("INSERT OR REPLACE INTO private VALUES (?, ?, ?)", id_, name, value);
}
