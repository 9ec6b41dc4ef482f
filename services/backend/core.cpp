/*
 * Checks the arguments of requests, and reads and writes what a player owns. The Arguments methods
 * return a value of the right kind and range or refuse the request by throwing, so operations need
 * no checks of their own for these. The BackendPlayer methods go to the database on each call and
 * keep no copy, so a read sees earlier writes. Some read a value, change it and write it back,
 * which relies on the lock in BackendState being held for the whole operation.
 */
#include "services/backend/core.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"

namespace {

// Below the largest int, 2,147,483,647, so that Balance can return any stored amount as an int.
constexpr std::int64_t kHighestBalance = 2'000'000'000;

[[noreturn]] void RefuseArgument(const char* name) {
  Refuse(BackendError::kInvalidParameters, "Invalid parameters",
         {{name, {"missing, of another kind or out of range"}}});
}

}

// Never returns: the exception ends the operation, and code after a call can rely on the condition
// it checked. Only a missing sign-in gives status 401; all others give 400.
void Refuse(int code, std::string message, OrderedMap<std::string, std::vector<std::string>> details) {
  throw Refused{
      {code == BackendError::kNotSignedIn ? 401 : 400, code, std::move(message), std::move(details)}};
}

const Json& Arguments::Member(const char* name) const {
  // Arguments that aren't an object, such as null, count as having no members. A member that is
  // null does count as present, and then fails the caller's check of its kind.
  const auto found = json_.is_object() ? json_.find(name) : json_.end();
  if (found == json_.end()) RefuseArgument(name);
  return *found;
}

std::string Arguments::Text(const char* name, std::size_t longest) const {
  const Json& member = Member(name);
  if (!member.is_string()) RefuseArgument(name);
  std::string text = member.get<std::string>();
  // The limit is in bytes, not characters: an "é" takes two.
  if (text.size() > longest || !IsUtf8(text)) RefuseArgument(name);
  return text;
}

// Only a missing or null member gives the default. One of another kind, or one that is too long,
// is still refused by Text.
std::string Arguments::TextOr(const char* name, std::string otherwise, std::size_t longest) const {
  const auto found = json_.is_object() ? json_.find(name) : json_.end();
  return found == json_.end() || found->is_null() ? otherwise : Text(name, longest);
}

int Arguments::Int(const char* name, int lowest, int highest) const {
  const Json& member = Member(name);
  if (!member.is_number_integer()) RefuseArgument(name);
  // Huge unsigned numbers are capped before the conversion. Otherwise 18446744073709551615 would
  // turn into -1 and could pass the range check.
  const auto number =
      member.is_number_unsigned()
          ? static_cast<std::int64_t>(std::min<std::uint64_t>(member.get<std::uint64_t>(), INT64_MAX))
          : member.get<std::int64_t>();
  if (number < lowest || number > highest) RefuseArgument(name);
  return static_cast<int>(number);
}

// More lenient than Int: fractions are cut off and values outside the range are moved to its edge.
// With a range of 0 to 100, 7.9 gives 7 and 500 gives 100. Clamping must come before the cast,
// which is undefined for a double that doesn't fit an int.
int Arguments::Figure(const char* name, int lowest, int highest) const {
  const Json& member = Member(name);
  if (!member.is_number()) RefuseArgument(name);
  return static_cast<int>(std::clamp<double>(member.get<double>(), lowest, highest));
}

// Accepts true and false as well as 1 and 0; other values are refused.
bool Arguments::Flag(const char* name) const {
  const Json& member = Member(name);
  if (member.is_boolean()) return member.get<bool>();
  return Int(name, 0, 1) == 1;
}

// One item of another kind refuses the whole list. An empty list is accepted.
std::vector<std::string> Arguments::Texts(const char* name, std::size_t most) const {
  const Json& member = Member(name);
  if (!member.is_array() || member.size() > most) RefuseArgument(name);
  std::vector<std::string> texts;
  for (const Json& item : member) {
    if (!item.is_string()) RefuseArgument(name);
    texts.push_back(item.get<std::string>());
  }
  return texts;
}

std::vector<int> Arguments::Ints(const char* name, int lowest, int highest, std::size_t most) const {
  const Json& member = Member(name);
  if (!member.is_array() || member.size() > most) RefuseArgument(name);
  std::vector<int> numbers;
  for (const Json& item : member) {
    if (!item.is_number_integer() || item < lowest || item > highest) RefuseArgument(name);
    numbers.push_back(item.get<int>());
  }
  return numbers;
}

const CatalogItem& BackendState::Item(const std::string& itemId) const {
  const CatalogItem* item = economy.Find(itemId);
  if (!item) Refuse(BackendError::kInvalidParameters, "Unknown item");
  return *item;
}

int BackendPlayer::Balance(const std::string& code) const {
  auto row = server_.data.Read("SELECT amount FROM balances WHERE account = ? AND code = ?", id_, code);
  return row.Next() ? row.Int(0) : 0;
}

// A negative amount takes money away. The result stays within limits: 30 minus 50 gives 0, and
// 1,999,999,900 plus 500 gives 2,000,000,000. Since a debit that is too large would simply stop at
// 0, payments must go through TryPay.
void BackendPlayer::Credit(const std::string& code, std::int64_t amount) {
  const std::int64_t balance = std::clamp<std::int64_t>(Balance(code) + amount, 0, kHighestBalance);
  server_.data.Run(
      "INSERT INTO balances VALUES (?, ?, ?) ON CONFLICT (account, code) DO UPDATE SET amount = "
      "excluded.amount",
      id_, code, balance);
}

bool BackendPlayer::TryPay(const std::string& code, std::int64_t amount) {
  // A negative price is rejected, because subtracting it would add money.
  if (amount < 0 || Balance(code) < amount) return false;
  if (amount > 0) Credit(code, -amount);
  return true;
}

void BackendPlayer::Pay(const std::string& code, std::int64_t amount) {
  if (!TryPay(code, amount)) Refuse(BackendError::kRefused, "Not enough " + code);
}

// No value means that the key isn't stored, which differs from a stored empty text.
std::optional<std::string> BackendPlayer::UserData(const std::string& key) const {
  auto row = server_.data.Read("SELECT text FROM user_data WHERE account = ? AND key = ?", id_, key);
  if (!row.Next()) return {};
  return row.Text(0);
}

void BackendPlayer::SetUserData(const std::string& key, const std::string& text) {
  server_.data.Run(
      "INSERT INTO user_data VALUES (?, ?, ?) ON CONFLICT (account, key) DO UPDATE SET text = excluded.text",
      id_, key, text);
}

// Expired items are left out but not deleted here; an item that expires at this very moment is
// already gone. Sorting by id gives the order in which items were added, thanks to the counter in
// AddInstance.
std::vector<InventoryItem> BackendPlayer::Inventory() const {
  std::vector<InventoryItem> items;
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

// With several instances of an item, this finds the one added first. Expired ones aren't found.
std::optional<InventoryItem> BackendPlayer::Owned(const std::string& itemId) const {
  for (InventoryItem& item : Inventory()) {
    if (item.ItemId == itemId) return std::move(item);
  }
  return {};
}

InventoryItem BackendPlayer::AddInstance(const CatalogItem& item, std::optional<DateTime> expiration) {
  // The first digits are a counter, so that instances are listed in the order they were added.
  const auto number = Private("instances") + 1;
  // Stored separately from the inventory, so a number isn't used again after its item is removed.
  SetPrivate("instances", number);
  // Number 42 gives "00000042" and twelve hex digits. The zeros matter because ids are sorted as
  // text, where "10" would come before "9". The counter is kept per account, so the random part
  // tells apart the ids of different players.
  InventoryItem instance{item.ItemId, Format("{0:D8}", number) + Crypto::ToHex(Crypto::RandomBytes(6)),
                         item.ItemClass, expiration};
  std::optional<double> expires;
  if (expiration) expires = expiration->UnixSeconds();
  server_.data.Run("INSERT INTO inventory VALUES (?, ?, ?, ?, ?)", instance.ItemInstanceId, id_, item.ItemId,
                   item.ItemClass, expires);
  return instance;
}

// Naming the account as well means that an instance of another player is left unchanged. No
// matching row isn't an error.
void BackendPlayer::SetExpiration(const std::string& instanceId, DateTime expiration) {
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

// Setting the same value again keeps `since`, so the player doesn't fall behind others with an
// equal score. Any other value, even a lower one, starts it anew. Both expressions see the old
// row, so their order doesn't matter.
void BackendPlayer::SetStatistic(const std::string& name, int value) {
  server_.data.Run(
      "INSERT INTO statistics VALUES (?, ?, ?, ?) ON CONFLICT (account, name) DO UPDATE SET "
      "since = CASE WHEN value = excluded.value THEN since ELSE excluded.since END, value = excluded.value",
      id_, name, value, server_.Now());
}

std::int64_t BackendPlayer::Private(const char* name, std::int64_t otherwise) const {
  auto row = server_.data.Read("SELECT value FROM private WHERE account = ? AND name = ?", id_, name);
  return row.Next() ? row.Int64(0) : otherwise;
}

void BackendPlayer::SetPrivate(const char* name, std::int64_t value) {
  server_.data.Run("INSERT OR REPLACE INTO private VALUES (?, ?, ?)", id_, name, value);
}

// Reads the same rows as Private, so a name must be used either for a number or for a text, not
// for both.
std::string BackendPlayer::PrivateText(const char* name) const {
  auto row = server_.data.Read("SELECT value FROM private WHERE account = ? AND name = ?", id_, name);
  return row.Next() ? row.Text(0) : std::string();
}

void BackendPlayer::SetPrivateText(const char* name, std::string_view value) {
  server_.data.Run("INSERT OR REPLACE INTO private VALUES (?, ?, ?)", id_, name, value);
}
