// What the files of the backend service share: the request at hand, refusals, and the player's account as a
// record of the running transaction.
#pragma once

#include <mutex>

#include "engine/net/rate_limit.h"
#include "engine/storage/database.h"
#include "services/backend/door_list.h"
#include "services/backend/known_tickets.h"
#include "services/backend/records/player_settings_data.h"
#include "services/backend/records/reward_code.h"
#include "services/backend/room_tickets.h"
#include "services/backend/server.h"
#include "services/request_log.h"

// Ends the request: nothing that it has changed stays.
struct Refused {
  BackendError error;
};
[[noreturn]] void Refuse(int code, std::string message,
                         OrderedMap<std::string, std::vector<std::string>> details = {});

// The arguments of a request; a missing, wrong or overlong one refuses it with 1000.
class Arguments {
 public:
  explicit Arguments(const Json& json) : json_(json) {}
  std::string Text(const char* name, std::size_t longest = 128) const;
  std::string TextOr(const char* name, std::string otherwise,
                     std::size_t longest = 128) const;  // absent or null
  int Int(const char* name, int lowest, int highest) const;
  int Figure(const char* name, int lowest,
             int highest) const;      // cut to the range instead: a match's own figures
  bool Flag(const char* name) const;  // true, false, 1 or 0
  bool Has(const char* name) const { return json_.is_object() && json_.contains(name); }
  std::vector<std::string> Texts(const char* name, std::size_t most = 100) const;
  std::vector<int> Ints(const char* name, int lowest, int highest, std::size_t most = 100) const;
  template <class T>
  T Record() const;  // the arguments as a whole

 private:
  const Json& Member(const char* name) const;
  const Json& json_;
};

struct BackendState {
  std::mutex lock;  // for everything but the tickets, the options and the economy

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
  RateLimit rate;       // by account
  RateLimit newcomers;  // by address
  // How often one shows himself over another's menu, by both ids: nobody uses up what a third one may ask.
  RateLimit announcedRequests{2, 600};     // for friendship
  RateLimit strangersInvitations{8, 600};  // into a squad; accepted ones don't count
  RequestLog log;

  KnownTickets knownTickets;
  RoomTickets roomTickets;
  DoorList doorList;

  // Of the running request: what it leaves to do once it is stored, and once it is sure to last.
  std::vector<std::function<void()>> afterCommit, afterFlush;
  bool mustLast = false;    // it is answered when a power cut can't undo it any more
  int rowsToSpareWork = 0;  // it wrote them only to be faster later: their loss would do no harm

  // By address: microseconds in which its requests kept all others waiting, a fifth of all time. Some seconds
  // together, since a game that signs in asks for much at once.
  RateLimit timeTaken{options.requestsInTenSeconds ? 600'000 : 0, 3};

  double Now() const { return clock.Utc().UnixSeconds(); }
  const CatalogItem& Item(const std::string& itemId) const;  // an unknown one refuses the request
};

// The account that a request works on. Everything reads and writes the database inside the request's
// transaction.
class BackendPlayer {
 public:
  BackendPlayer(BackendState& server, std::string id) : server_(server), id_(std::move(id)) {}
  const std::string& Id() const { return id_; }

  int Balance(const std::string& code) const;
  void Credit(const std::string& code, std::int64_t amount);  // up to the highest balance
  bool TryPay(const std::string& code,
              std::int64_t amount);                        // false and nothing changed when it isn't enough
  void Pay(const std::string& code, std::int64_t amount);  // refuses the request instead

  // What the player's game reads and writes too. Change returns the record; it is stored when the lambda
  // ends.
  std::optional<std::string> UserData(const std::string& key) const;
  void SetUserData(const std::string& key, const std::string& text);
  template <class Record>
  Record Read(const char* key) const;
  template <class Record, class F>
  auto Change(const char* key, F change);

  // Unexpired instances.
  std::vector<InventoryItem> Inventory() const;
  std::optional<InventoryItem> Owned(const std::string& itemId) const;
  InventoryItem AddInstance(const CatalogItem& item, std::optional<DateTime> expiration = {});
  void SetExpiration(const std::string& instanceId, DateTime expiration);
  void RemoveInstance(const std::string& instanceId);

  int Statistic(const std::string& name) const;  // 0 when unscored
  void SetStatistic(const std::string& name, int value);

  // Numbers and texts that no game ever sees: rewards due, the last daily bonus, wins taken, …
  std::int64_t Private(const char* name, std::int64_t otherwise = 0) const;
  void SetPrivate(const char* name, std::int64_t value);
  std::string PrivateText(const char* name) const;
  void SetPrivateText(const char* name, std::string_view value);

 private:
  BackendState& server_;
  std::string id_;
};

// Begins with the profile, follows the rewards.
inline constexpr const char* kRewardedLevel = "rewardedLevel";

inline constexpr const char* kTournamentWins = "tournamentWins";  // see WinsForSkins
inline constexpr const char* kPaidSlots = "slots";                // by consumable, as in "Slots"
inline constexpr const char* kRenamed = "renamed";                // the free change of name is used up

// One request on its way through the service.
struct Call {
  BackendState& server;
  const BackendRequest& request;
  const std::string& address;
  Arguments arguments;
  BackendPlayer player;  // of an operation before the login: without an id
  Json prepared;
};

// Accounts: accounts.cpp.
AccountInfo OwnAccount(Call& call);
bool HasNewerGame(Call& call, const std::string& ticket);  // whether he has signed in elsewhere since

// What others see of a player, as a text: scripts_social.cpp.
std::string ShortInfo(Call& call, const std::string& account);

// His place on a board, from 0; -1: none. boards.cpp.
int BoardPlace(BackendState& server, const std::string& statistic, const std::string& account);

// Prices: purchases.cpp.
struct Price {
  std::string code;
  int amount = 0;
};
std::optional<Price> FirstPrice(const CatalogItem& item);   // that isn't 0, in the catalogue's order
void CheckShownPrice(Call& call, const CatalogItem& item);  // nobody pays another one than his game has shown

// All operations and scripts by name, each in the file of its subject.
using Operation = Json (*)(Call& call);
using Preparation = Json (*)(const Economy& economy, const Arguments& arguments);
struct OperationEntry {
  Operation run;
  bool beforeLogin = false;
  Preparation prepare = nullptr;  // the work that needs no data, done while others have their turn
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
