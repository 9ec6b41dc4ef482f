// Returns all data of a player in one answer, and stores the texts that their game writes.
#include "engine/base/text.h"
#include "services/backend/call.h"
#include "services/backend/merge.h"

namespace {

// For comparison: a full profile has about 20 KB, and no record with more than a hundred members.
constexpr std::size_t kLongestTexts = 96 * 1024, kMostMembers = 500;  // per account; per record
constexpr std::size_t kLongestKey = 64;
constexpr int kMostKeys = 32;

OrderedMap<std::string, int> Balances(Call& call) {
  OrderedMap<std::string, int> balances{{"GD", 0}, {"CS", 0}};
  for (auto& [code, amount] : balances) amount = call.player.Balance(code);
  return balances;
}

Json PlayerData(Call& call) {
  PlayerDataAnswer answer;
  answer.balances = Balances(call);
  if (call.arguments.Int("parts", 0, 1) == static_cast<int>(PlayerDataParts::Balances)) return answer;
  answer.account = OwnAccount(call);
  auto rows = call.server.data.Read("SELECT key, text FROM user_data WHERE account = ?", call.player.Id());
  while (rows.Next()) answer.userData.Set(rows.Text(0), rows.Text(1));
  answer.statistics = call.player.Statistics();
  answer.inventory = call.player.Inventory();
  return answer;
}

Json ReadUserData(Call& call) {
  OrderedMap<std::string, std::string> texts;
  for (const std::string& key : call.arguments.Texts("keys", kMostKeys)) {
    if (const auto text = call.player.UserData(key)) texts.Set(key, *text);
  }
  return texts;
}

// Checks that a known key has the right type of record. Other keys may hold any JSON.
bool HasKindOfKey(const std::string& key, const Json& value) {
  try {
    if (key == "Progress") value.get<PlayerSettingsData::PlayerProgress>();
    if (key == "Loadouts") value.get<std::vector<PlayerSettingsData::LoadoutData>>();
    if (key == "Slots") value.get<OrderedMap<std::string, int>>();
    if (key == "Items") value.get<OrderedMap<std::string, ItemState>>();
    if (key == "Weapons") value.get<std::vector<WeaponState>>();
    if (key == "Tournament") value.get<PlayerSettingsData::TournamentData>();
    if (key == "Info") value.get<PlayerSettingsData::PlayerInfo>();
  } catch (const Json::exception&) {
    return false;
  }
  if (key == "CurrentLoadout") return value.is_number_integer();
  if (key == "Loadouts" || key == "Weapons") return value.is_array();
  return !value.is_null();
}

// Limits the members of each object and list: large ones would slow down all code that reads them later.
bool IsNarrow(const Json& value) {
  if (!value.is_structured()) return true;
  return value.size() <= kMostMembers && std::all_of(value.begin(), value.end(), IsNarrow);
}

bool MayBeStored(const std::string& key, const Json& value) {
  return IsNarrow(value) && HasKindOfKey(key, value);
}

// Empty if the text isn't valid for this key.
std::optional<Json> Parsed(const std::string& key, const std::string& text) {
  std::optional<Json> value;
  if (text.size() <= kLongestTexts) value = ParseJson(text, {});
  return value && MayBeStored(key, *value) ? value : std::nullopt;
}

// Allows one slot of each kind, or as many as were paid for, even if the game has removed the record.
void LimitSlots(const BackendPlayer& player, Json& slots) {
  const Json paid = ParseJson(player.PrivateText(kPaidSlots), {}).value_or(Json::object());
  for (auto& slot : slots.items())
    slot.value() = std::min(slot.value().get<int>(), paid.value(slot.key(), 1));
}

// Restores values that only the service may change once they are stored, and updates the mark for new recent
// players.
void ApplyServiceRules(Call& call, const std::string& key, const Json& stored, Json& merged) {
  if (key == "Slots" && stored.is_null()) LimitSlots(call.player, merged);
  if (key == "Slots" && !stored.is_null()) merged = stored;
  if (key != "Progress") return;
  if (const int highest = call.server.economy.HighestLevel(); merged.value("CurrentLevel", 0) > highest)
    merged["CurrentLevel"] = highest;
  if (!stored.is_object()) return;
  if (stored.contains("NicknameChanged")) merged["NicknameChanged"] = stored["NicknameChanged"];
  const Json known = stored.value("RecentPlayers", Json::array());
  for (const Json& player : merged.value("RecentPlayers", Json::array())) {
    const bool isKnown = std::any_of(known.begin(), known.end(), [&](const Json& one) {
      return one.value("PlayFabId", Json()) == player.value("PlayFabId", Json());
    });
    if (!isKnown) merged["HasNewRecentPlayers"] = true;
  }
}

void WriteKey(Call& call, const std::string& key, const std::string& text, const Json& written,
              const Json& base) {
  const auto storedText = call.player.UserData(key);
  const Json stored = storedText ? Json::parse(*storedText) : Json();
  Json merged = stored.is_null() || base.is_null() ? written : MergeUserData(key, base, stored, written);
  if (!MayBeStored(key, merged)) Refuse(BackendError::kRefused, "Too much data");  // merging may enlarge it
  ApplyServiceRules(call, key, stored, merged);
  call.player.SetUserData(key, SameValue(merged, written) ? text : JsonText(merged));
  // Set once per account: removing the progress must not grant the same rewards again.
  if (key == "Progress" && call.player.Private(kRewardedLevel, -1) < 0)
    call.player.SetPrivate(kRewardedLevel, std::max(0, merged.value("CurrentLevel", 0)));
}

using Texts = OrderedMap<std::string, std::string>;
Texts TextsOf(const Arguments& arguments, const char* name) {
  const auto all = arguments.Record<OrderedMap<std::string, Json>>();
  return all.Get(name, Json::object()).get<Texts>();
}

// For each text, in order: its value, and the value of the text on which it is based.
Json ReadWrittenTexts(const Economy&, const Arguments& arguments) {
  const Texts texts = TextsOf(arguments, "texts"), bases = TextsOf(arguments, "bases");
  if (texts.Size() > kMostKeys) Refuse(BackendError::kRefused, "Too many keys");
  Json values = Json::array();
  for (const auto& [key, text] : texts) {
    if (key.empty() || key.size() > kLongestKey || !IsUtf8(key))
      Refuse(BackendError::kInvalidParameters, "Invalid key");
    const auto written = Parsed(key, text), base = Parsed(key, bases.Get(key));
    if (!written)
      Refuse(BackendError::kInvalidParameters, "Invalid parameters", {{key, {"not the text of this key"}}});
    values.push_back(Json::array({*written, base.value_or(nullptr)}));
  }
  return values;
}

void CheckSize(Call& call) {
  auto texts = call.server.data.Read(
      "SELECT COUNT(*), TOTAL(LENGTH(CAST(text AS BLOB))) FROM user_data WHERE account = ?",
      call.player.Id());
  if (!texts.Next()) return;
  if (texts.Int64(0) > kMostKeys) Refuse(BackendError::kRefused, "Too many keys");
  if (texts.Number(1) > static_cast<double>(kLongestTexts)) Refuse(BackendError::kRefused, "Too much data");
}

// When a player switches to a tournament, they take part as the tournament player named in their profile.
void EnrollInTournament(Call& call) {
  const auto& enroll = call.server.options.tournaments.enroll;
  const auto progress = call.player.Read<PlayerSettingsData::PlayerProgress>("Progress");
  const auto tournament = call.player.Read<PlayerSettingsData::TournamentData>("Tournament");
  if (!enroll || !tournament.TournamentMode() || progress.tournamentToken.empty()) return;
  call.server.afterFlush.push_back(
      [&enroll, token = progress.tournamentToken, account = call.player.Id()] { enroll(token, account); });
}

Json WriteUserData(Call& call) {
  const Texts data = TextsOf(call.arguments, "texts");
  std::size_t index = 0;
  for (const auto& [key, text] : data) {
    const Json& values = call.prepared.at(index++);
    WriteKey(call, key, text, values.at(0), values.at(1));
  }
  for (const std::string& key : call.arguments.Texts("keysToRemove", kMostKeys)) {
    call.server.data.Run("DELETE FROM user_data WHERE account = ? AND key = ?", call.player.Id(), key);
  }
  CheckSize(call);
  if (data.Contains("Tournament") || data.Contains("Progress")) EnrollInTournament(call);
  call.server.data.Run("UPDATE accounts SET data_version = data_version + 1 WHERE id = ?", call.player.Id());
  auto row = call.server.data.Read("SELECT data_version FROM accounts WHERE id = ?", call.player.Id());
  row.Next();
  return row.Int(0);
}

Json AddCurrency(Call& call) {
  const std::string code = call.arguments.Text("code");
  const int amount = call.arguments.Int("amount", 0, INT_MAX);
  if (!call.server.options.developer) Refuse(BackendError::kRefused, "Only developers add currency");
  if (!call.server.economy.rules.startBalances.Contains(code))
    Refuse(BackendError::kInvalidParameters, "Unknown currency");
  call.player.Credit(code, amount);
  return BalanceAnswer{code, call.player.Balance(code)};
}

Json SubtractCurrency(Call& call) {
  const std::string code = call.arguments.Text("code");
  call.player.Pay(code, call.arguments.Int("amount", 0, INT_MAX));
  return BalanceAnswer{code, call.player.Balance(code)};
}

}

void AddUserDataOperations(Operations& operations) {
  operations["PlayerData"] = {PlayerData};
  operations["ReadUserData"] = {ReadUserData};
  operations["WriteUserData"] = {WriteUserData, false, ReadWrittenTexts};
  operations["AddCurrency"] = {AddCurrency};
  operations["SubtractCurrency"] = {SubtractCurrency};
  operations["ServerTime"] = {[](Call& call) -> Json { return call.server.clock.Utc(); }, true};
  operations["Catalog"] = {[](Call& call) { return std::move(call.prepared); }, false,
                           [](const Economy& economy, const Arguments&) -> Json { return economy.items; }};
}
