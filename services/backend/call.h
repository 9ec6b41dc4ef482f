// The request being handled, and what the files of the backend service share to handle it.
#pragma once

#include <mutex>

#include "engine/net/rate_limit.h"
#include "engine/storage/database.h"
#include "services/backend/access_list.h"
#include "services/backend/arguments.h"
#include "services/backend/known_tickets.h"
#include "services/backend/player.h"
#include "services/backend/records/player_settings_data.h"
#include "services/backend/records/reward_code.h"
#include "services/backend/room_tickets.h"
#include "services/backend/server.h"
#include "services/request_log.h"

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
void AddAccountScripts(Operations& scripts);         // accounts.cpp
void AddSquadScripts(Operations& scripts);           // squads.cpp
void AddMatchScripts(Operations& scripts);           // scripts_match.cpp
void AddRewardScripts(Operations& scripts);          // scripts_rewards.cpp
void AddStoreScripts(Operations& scripts);           // scripts_store.cpp
void AddUpgradeScripts(Operations& scripts);         // scripts_upgrades.cpp
void AddCrateScripts(Operations& scripts);           // scripts_crates.cpp
void AddSocialScripts(Operations& scripts);          // scripts_social.cpp
