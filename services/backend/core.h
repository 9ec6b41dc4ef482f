// Shared by the source files of the backend service: the current request, refusals, and access to the
// player's account within the request's transaction.
#pragma once

#include <mutex>

#include "engine/net/rate_limit.h"
#include "engine/storage/database.h"
#include "services/backend/access_list.h"
#include "services/backend/known_tickets.h"
#include "services/backend/records/player_settings_data.h"
#include "services/backend/records/reward_code.h"
#include "services/backend/room_tickets.h"
#include "services/backend/server.h"
#include "services/request_log.h"

// Throw this to end a request. All its changes are undone.
struct Refused {
  BackendError error;
};
[[noreturn]] void Refuse(int code, std::string message,
                         OrderedMap<std::string, std::vector<std::string>> details = {});

// The arguments of a request. If one is missing, invalid or too long, the request is refused with error 1000.
class Arguments {
 public:
  explicit Arguments(const Json& json) : json_(json) {}
  std::string Text(const char* name, std::size_t longest = 128) const;
  std::string TextOr(const char* name, std::string otherwise,
                     std::size_t longest = 128) const;  // `otherwise` is returned if absent or null
  int Int(const char* name, int lowest, int highest) const;
  int Figure(const char* name, int lowest,
             int highest) const;      // clamped to the range: for match results reported by the game
  bool Flag(const char* name) const;  // accepts true, false, 1 and 0
  bool Has(const char* name) const { return json_.is_object() && json_.contains(name); }
  std::vector<std::string> Texts(const char* name, std::size_t most = 100) const;
  std::vector<int> Ints(const char* name, int lowest, int highest, std::size_t most = 100) const;
  template <class T>
  T Record() const;  // all arguments as one record

 private:
  const Json& Member(const char* name) const;
  const Json& json_;
};

struct BackendState {
  std::mutex mutex;  // guards everything except the options, the economy, and members with their own lock

  BackendState(Database& data, const Economy& economy, const Clock& clock, Random& random,
               BackendOptions options)
      : data(data),
        economy(economy),
        clock(clock),
        random(random),
        options(std::move(options)),
        rate(this->options.requestsInTenSeconds, 10),
        newcomers(this->options.newAccountsInAnHour, 3600),
        log("Backend", clock) {}

  Database& data;
  const Economy& economy;
  const Clock& clock;
  Random& random;
  BackendOptions options;
  RateLimit rate;       // requests, by account
  RateLimit newcomers;  // new accounts, by address
  // Limit how often a player can show notifications in another's menu. Counted for each pair of players, so
  // that nobody can use up another player's share.
  RateLimit announcedRequests{2, 600};     // friend requests
  RateLimit strangersInvitations{8, 600};  // squad invitations; accepted ones don't count
  RequestLog log;

  // When each account has last sent a request to this process, in real seconds: the date may be set.
  std::unordered_map<std::string, double> heardAt;

  KnownTickets knownTickets;
  RoomTickets roomTickets;
  AccessList accessList;

  // Work left by the current request: after its commit, and once its changes are safe on the disk.
  std::vector<std::function<void()>> afterCommit, afterFlush;
  bool mustLast = false;    // wait until a power cut can't undo the changes, then answer
  int rowsToSpareWork = 0;  // rows written only as a cache: losing them does no harm

  // By address: microseconds during which its requests blocked all others. They may use a fifth of the time.
  // This is measured over three seconds, because a game sends many requests at once when it signs in.
  RateLimit timeTaken{options.requestsInTenSeconds ? 600'000 : 0, 3};

  double Now() const { return clock.Utc().UnixSeconds(); }
  const CatalogItem& Item(const std::string& itemId) const;  // refuses the request if the item is unknown
};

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

// A request while it is being handled.
struct Call {
  BackendState& server;
  const BackendRequest& request;
  const std::string& address;
  Arguments arguments;
  BackendPlayer player;  // without an id in operations before the login
  Json prepared;
};

// The caller's account: accounts.cpp.
AccountInfo OwnAccount(Call& call);
bool HasNewerGame(Call& call, const std::string& ticket);  // whether the player has signed in elsewhere since

// What others may see of a player, as JSON text: scripts_social.cpp.
std::string ShortInfo(Call& call, const std::string& account);

// A player's position on a leaderboard, from 0, or -1: boards.cpp.
int BoardPlace(BackendState& server, const std::string& statistic, const std::string& account);

// Prices: purchases.cpp.
struct Price {
  std::string code;
  int amount = 0;
};
std::optional<Price> FirstPrice(const CatalogItem& item);  // the first that isn't 0, in the catalogue's order
void CheckShownPrice(Call& call, const CatalogItem& item);  // refuses if the game showed another price

// All operations and scripts by name. Each file adds those of its subject.
using Operation = Json (*)(Call& call);
using Preparation = Json (*)(const Economy& economy, const Arguments& arguments);
struct OperationEntry {
  Operation run;
  bool beforeLogin = false;
  Preparation prepare = nullptr;  // work that doesn't need the database, done before locking
};
using Operations = std::unordered_map<std::string, OperationEntry>;
void AddAccountOperations(Operations& operations);   // accounts.cpp
void AddUserDataOperations(Operations& operations);  // user_data.cpp
void AddPurchaseOperations(Operations& operations);  // purchases.cpp
void AddSocialOperations(Operations& operations);    // scripts_social.cpp
void AddBoardOperations(Operations& operations);     // boards.cpp
void AddMatchScripts(Operations& scripts);           // scripts_match.cpp
void AddRewardScripts(Operations& scripts);          // scripts_rewards.cpp
void AddStoreScripts(Operations& scripts);           // scripts_store.cpp
void AddCrateScripts(Operations& scripts);           // scripts_crates.cpp
void AddSocialScripts(Operations& scripts);          // scripts_social.cpp

template <class T>
T Arguments::Record() const {
  try {
    return json_.is_null() ? T{} : json_.get<T>();
  } catch (const Json::exception&) {
    Refuse(BackendError::kInvalidParameters, "Invalid parameters");
  }
}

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
