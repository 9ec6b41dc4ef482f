/*
 * Takes the game's requests, finds the code for each, and runs it against the database. A request
 * is looked up and prepared without the lock, then runs under it in one transaction, and waits for
 * the disk after the lock is released. Refusals are thrown and become answers in a single place,
 * so a refused request isn't committed. The fields of the state that describe the current request,
 * such as mustLast and afterFlush, are reset at its start and may be used only under the lock.
 */
#include "services/backend/server.h"

#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "services/backend/given_answers.h"
#include "services/backend/squads.h"

namespace {

// Counted from the stored time of last use, which may be up to an hour old. A session can
// therefore end up to an hour before 30 days have passed since its last request.
constexpr double kTicketDays = 30;
// How far the stored times of a ticket and an account may lag behind before they are written
// again.
constexpr double kTicketPrecision = 3600, kOnlinePrecision = 1;  // seconds

// Runs at every start. Because of IF NOT EXISTS, editing a table's definition here doesn't change
// a table that exists already. The friends table has a numeric id because lists and limits go by
// its order. The triggers drop a player's cached values on any write to "Progress", and the next
// look at that player fills them in again. Accounts without a name store null in name_key, as
// UNIQUE permits any number of nulls. The value in private has no type, so it holds numbers and
// texts.
constexpr Sql kSchema = R"(
  CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, name TEXT NOT NULL DEFAULT '', name_key TEXT UNIQUE, avatar TEXT NOT NULL DEFAULT '',
    created REAL NOT NULL, last_request REAL NOT NULL DEFAULT 0, installation TEXT NOT NULL DEFAULT '',
    social_id TEXT, social_name TEXT, data_version INTEGER NOT NULL DEFAULT 0) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS identities (
    kind INTEGER, value TEXT, account TEXT NOT NULL, secret TEXT NOT NULL DEFAULT '', PRIMARY KEY (kind, value)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS identities_of_account ON identities (account, kind);
  CREATE TABLE IF NOT EXISTS tickets (
    hash TEXT PRIMARY KEY, account TEXT NOT NULL, installation TEXT NOT NULL, used REAL NOT NULL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS tickets_of_account ON tickets (account, used);
  CREATE TABLE IF NOT EXISTS balances (
    account TEXT, code TEXT, amount INTEGER NOT NULL, PRIMARY KEY (account, code)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS user_data (
    account TEXT, key TEXT, text TEXT NOT NULL, PRIMARY KEY (account, key)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS statistics (
    account TEXT, name TEXT, value INTEGER NOT NULL, since REAL NOT NULL, PRIMARY KEY (account, name)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS boards ON statistics (name, value DESC, since);
  CREATE TABLE IF NOT EXISTS inventory (
    id TEXT PRIMARY KEY, account TEXT NOT NULL, item TEXT NOT NULL, class TEXT NOT NULL, expires REAL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS inventory_of_account ON inventory (account, item);
  CREATE TABLE IF NOT EXISTS private (
    account TEXT, name TEXT, value, PRIMARY KEY (account, name)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS friends (
    id INTEGER PRIMARY KEY, account TEXT NOT NULL, other TEXT NOT NULL, tags TEXT NOT NULL DEFAULT '',
    UNIQUE (account, other));
  CREATE TABLE IF NOT EXISTS receipts (
    transaction_id TEXT PRIMARY KEY, account TEXT NOT NULL, product TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS prizes (id TEXT PRIMARY KEY, account TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS prize_players (
    match TEXT, account TEXT, player TEXT NOT NULL, PRIMARY KEY (match, account)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS shown_progress (
    account TEXT PRIMARY KEY, level INTEGER NOT NULL, sign TEXT NOT NULL, colour TEXT NOT NULL) WITHOUT ROWID;
  CREATE TRIGGER IF NOT EXISTS progress_made AFTER INSERT ON user_data WHEN new.key = 'Progress'
    BEGIN DELETE FROM shown_progress WHERE account = new.account; END;
  CREATE TRIGGER IF NOT EXISTS progress_changed AFTER UPDATE ON user_data WHEN new.key = 'Progress'
    BEGIN DELETE FROM shown_progress WHERE account = new.account; END;
  CREATE TRIGGER IF NOT EXISTS progress_removed AFTER DELETE ON user_data WHEN old.key = 'Progress'
    BEGIN DELETE FROM shown_progress WHERE account = old.account; END;
  CREATE TABLE IF NOT EXISTS answers (
    account TEXT, process TEXT, number INTEGER NOT NULL, answer TEXT NOT NULL, at REAL NOT NULL,
    PRIMARY KEY (account, process)) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS squads (
    inviter TEXT PRIMARY KEY, region TEXT NOT NULL, room TEXT NOT NULL) WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS squad_places (
    inviter TEXT, place INTEGER, account TEXT NOT NULL, state TEXT NOT NULL, since REAL NOT NULL DEFAULT 0,
    PRIMARY KEY (inviter, place)) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS places_of_account ON squad_places (account);
)";

// Built on first use. C++ guarantees that this happens once even if several threads arrive
// together, which matters because Prepare runs without the lock. The map isn't changed later, so
// pointers and views into it stay valid.
const Operations& AllOperations() {
  static const Operations all = [] {
    Operations operations;
    AddAccountOperations(operations);
    AddUserDataOperations(operations);
    AddPurchaseOperations(operations);
    AddBoardOperations(operations);
    AddSocialOperations(operations);
    return operations;
  }();
  return all;
}

// Kept apart from the operations: these names are looked up only for RunScript, so a script can't
// be called as an operation.
const Operations& AllScripts() {
  static const Operations all = [] {
    Operations scripts;
    AddAccountScripts(scripts);
    AddSquadScripts(scripts);
    AddMatchScripts(scripts);
    AddRewardScripts(scripts);
    AddStoreScripts(scripts);
    AddUpgradeScripts(scripts);
    AddCrateScripts(scripts);
    AddSocialScripts(scripts);
    return scripts;
  }();
  return all;
}

// Used by Prepare, which only looks at what is left, and by SignedIn, which takes from it.
[[noreturn]] void RefuseTooMany() {
  Refuse(BackendError::kTooManyRequests, "The client has exceeded the maximum API request rate");
}

// Returns the account of the request's ticket. Updates its times only now and then, because requests often
// come in quick succession.
std::string SignedIn(BackendState& server, const BackendRequest& request) {
  // The tables hold just the hash, so tickets can't be read from the database.
  const std::string hash = Crypto::Sha256Hex(request.ticket);
  auto ticket = server.data.Read(
      "SELECT t.account, t.used, a.last_request FROM tickets t JOIN accounts a ON a.id = t.account "
      "WHERE t.hash = ?",
      hash);
  if (!ticket.Next()) Refuse(BackendError::kNotSignedIn, "Not signed in");
  // From here on the log knows the sender, so later refusals are recorded with the account.
  const std::string account = server.log.account = ticket.Text(0);
  const double now = server.Now(), used = ticket.Number(1), lastRequest = ticket.Number(2);
  if (now - used > kTicketDays * 86400) Refuse(BackendError::kNotSignedIn, "The session has ended");
  // Taken only once the ticket has proved valid, so requests with unknown or expired tickets don't
  // use up a player's allowance.
  if (!server.rate.Take(account, server.clock.RealSeconds())) RefuseTooMany();
  server.heardAt[account] = server.clock.RealSeconds();
  // With a stored time of 10:00, requests at 10:20 and 10:50 write nothing and one at 11:01 does.
  // The absolute value also corrects a stored time that lies in the future after the clock has
  // been set back.
  if (std::abs(now - used) > kTicketPrecision)
    server.data.Run("UPDATE tickets SET used = ? WHERE hash = ?", now, hash);
  if (std::abs(now - lastRequest) > kOnlinePrecision)
    server.data.Run("UPDATE accounts SET last_request = ? WHERE id = ?", now, account);
  return account;
}

// A request, looked up and prepared before it gets the lock. If it is refused, that is reported only once its
// sender is known.
struct Asked {
  // The name is a view into the keys of the operation tables, and the arguments point into the
  // request, which must therefore outlive this object. Without an entry the name stays "unknown"
  // and a refusal is set.
  std::string_view name = "unknown";
  const OperationEntry* entry = nullptr;
  const Json* arguments = nullptr;
  Json prepared = {};
  std::optional<BackendError> refusal = {};
};

void Find(Asked& asked, const Operations& operations, const std::string& name) {
  const auto found = operations.find(name);
  if (found == operations.end()) Refuse(BackendError::kInvalidParameters, "Unknown operation");
  // Takes the name from the table and not from the request, so the log gets only known names.
  asked.name = found->first;
  asked.entry = &found->second;
}

// Runs without the lock, possibly beside other requests, so it must not touch the database or the
// fields of the current request. Refusals and malformed JSON are stored in the result and don't
// leave this function.
Asked Prepare(BackendState& server, const BackendRequest& request) {
  Asked asked{.arguments = &request.arguments};
  try {
    if (request.operation == "RunScript") {
      Find(asked, AllScripts(), Arguments(request.arguments).Text("name"));
      // Throws if the arguments are missing. The entry is already set by then, so Run still checks
      // the sender before it reports the refusal.
      asked.arguments = &request.arguments.at("arguments");
    } else {
      Find(asked, AllOperations(), request.operation);
    }
    if (!asked.entry->prepare) return asked;
    // Check the sender first: listing all goods costs six times as much as refusing.
    const std::string account = server.knownTickets.AccountOf(Crypto::Sha256Hex(request.ticket));
    if (account.empty()) Refuse(BackendError::kNotSignedIn, "Not signed in");
    // Only looks. SignedIn takes from the allowance later; taking here as well would count the
    // request twice.
    if (!server.rate.HasLeft(account, server.clock.RealSeconds())) RefuseTooMany();
    // The preparation sees the goods and the arguments but no player, whose data could change
    // before the lock is obtained.
    asked.prepared = asked.entry->prepare(server.economy, Arguments(*asked.arguments));
  } catch (const Refused& refused) {
    asked.refusal = refused.error;
  } catch (const Json::exception&) {
    asked.refusal = BackendError{400, BackendError::kInvalidParameters, "Invalid parameters", {}};
  }
  return asked;
}

// Signs the sender in, reports a refusal from Prepare, looks for an answer given before, and only
// then runs the operation. Called inside the transaction.
Json Run(BackendState& server, const BackendRequest& request, const std::string& address, Asked& asked) {
  // Without an entry there is nothing to sign in for, and the stored refusal is thrown two lines
  // below.
  const bool needsLogin = asked.entry && !asked.entry->beforeLogin;
  const std::string account = needsLogin ? SignedIn(server, request) : std::string();
  if (asked.refusal) throw Refused{*asked.refusal};
  Call call{server,
            request,
            address,
            Arguments(*asked.arguments),
            BackendPlayer(server, account),
            std::move(asked.prepared)};
  if (!needsLogin) return asked.entry->run(call);
  // A repeated request gets the answer kept below, so that a purchase isn't carried out twice.
  if (auto given = GivenAnswer(call)) return std::move(*given);
  // Read after SignedIn, so that its updates of the times don't count as changes made by the
  // operation.
  const int changes = server.data.Changes();
  Json answer = asked.entry->run(call);
  // Rows written merely as a cache don't count. If a list of friends fills in two cached rows, the
  // counter goes from 100 to 102 and rowsToSpareWork is 2, so the answer is neither kept nor
  // waited for.
  if (server.data.Changes() == changes + server.rowsToSpareWork) return answer;
  server.mustLast = true;
  KeepAnswer(call, answer);
  return answer;
}

BackendAnswer Refusal(RequestLog& log, BackendError error) {
  // A search for an unknown name isn't worth logging.
  if (error.code != BackendError::kAccountNotFound) log.Refused(error.code);
  return {std::move(error), nullptr};
}

// The text of the exception goes only to the log; the game gets a general message.
BackendAnswer Failure(RequestLog& log, const std::exception& problem, int code = BackendError::kRefused) {
  log.Failed(code, problem);
  return {BackendError{400, code, "The request failed", {}}, nullptr};
}

// Handles one request at a time.
BackendAnswer Change(BackendState& server, const BackendRequest& request, const std::string& address,
                     Asked& asked) {
  // Clears what the previous request left behind, also when that one failed halfway.
  server.log.Begin();
  server.log.operation = asked.name;
  server.mustLast = false;
  server.rowsToSpareWork = 0;
  server.afterCommit.clear(), server.afterFlush.clear();
  try {
    // The game repeats refused requests, except for logins, so those aren't refused.
    if (asked.name != "Login" && !server.timeTaken.HasLeft(address, server.clock.RealSeconds()))
      Refuse(BackendError::kNoAnswer, "This address has used up its share of time");
    // Lives inside the try block: when something throws, the transaction ends without a commit
    // before a handler builds the answer.
    Database::Transaction change(server.data);
    BackendAnswer answer{{}, Run(server, request, address, asked)};
    change.Commit();
    // Runs after the commit, so these steps never act on changes that could still be undone, but
    // still under the lock. The list is emptied before its steps run.
    for (const auto& rest : std::exchange(server.afterCommit, {})) rest();
    return answer;
  } catch (const Refused& refused) {
    return Refusal(server.log, refused.error);
  } catch (const Json::exception&) {
    return Refusal(server.log, {400, BackendError::kInvalidParameters, "Invalid parameters", {}});
  } catch (const DatabaseBlocked& problem) {
    return Failure(server.log, problem, BackendError::kNoAnswer);  // so that the game asks again
  } catch (const std::exception& problem) {
    return Failure(server.log, problem);
  }
}

}

// For ids that come from the game: an unknown one ends the request with a refusal, so callers
// needn't check the result. The reference points into the economy's own list.
const CatalogItem& BackendState::Item(const std::string& itemId) const {
  const CatalogItem* item = economy.Find(itemId);
  if (!item) Refuse(BackendError::kInvalidParameters, "Unknown item");
  return *item;
}

BackendServer::BackendServer(Database& data, const Economy& economy, const Clock& clock, Random& random,
                             BackendOptions options)
    : state_(std::make_unique<BackendState>(data, economy, clock, random, std::move(options))) {
  data.Tables(kSchema);
  // Expired tickets go before the rest are loaded into memory, so knownTickets starts without
  // them.
  data.Run("DELETE FROM tickets WHERE used < ?", state_->Now() - kTicketDays * 86400);
  ForgetOldAnswers(data, state_->Now());
  auto tickets = data.Read("SELECT hash, account FROM tickets");
  while (tickets.Next()) state_->knownTickets.Add(tickets.Text(0), tickets.Text(1));
  Squads::TellRooms(*state_);
}

BackendServer::~BackendServer() = default;

// Does the work in three stages: preparing without the lock, changing the data under it, and
// waiting for the disk without it again.
BackendAnswer BackendServer::Handle(const BackendRequest& request, const std::string& address) {
  Asked asked = Prepare(*state_, request);
  std::unique_lock lock(state_->mutex);
  // Measured from when the lock is held, so an address isn't charged for waiting on others.
  const double begun = state_->clock.RealSeconds();
  BackendAnswer answer = Change(*state_, request, address, asked);
  // Charged in microseconds, 2,500 for a request of 0.0025 seconds, and for failed requests too.
  state_->timeTaken.Charge(address, begun, static_cast<int>((state_->clock.RealSeconds() - begun) * 1e6));
  if (answer.error) return answer;
  // This and the list below are copied while the lock is held, because the next request resets
  // both as soon as it is released.
  const bool waits = state_->options.waitsForDisk && state_->mustLast;
  const auto rest = std::exchange(state_->afterFlush, {});
  lock.unlock();
  try {
    // The slowest step, done without the lock so that other requests can go on. What follows in
    // the list comes after it, when the changes are on the disk if this request had to wait for
    // them.
    if (waits) state_->data.Flush();
    for (const auto& one : rest) one();
    return answer;
  } catch (const std::exception& problem) {
    // The log is shared, so the lock is needed again. When the game repeats the request, it can
    // get the kept answer.
    lock.lock();
    return Failure(state_->log, problem, BackendError::kNoAnswer);  // stored, but the game asks again
  }
}

// Answers from memory, without the lock or the database, so it doesn't wait for a running request.
// It doesn't check the ticket's age.
bool BackendServer::KnowsTicket(const std::string& ticket) {
  return !state_->knownTickets.AccountOf(Crypto::Sha256Hex(ticket)).empty();
}

// Like the two functions below, this doesn't take the lock, so the lists they use must cope with
// calls from several threads.
bool BackendServer::TakeRoomTicket(std::string_view applicationId, std::string_view playFabId,
                                   std::string_view ticket) {
  return state_->roomTickets.Take(applicationId, playFabId, ticket, state_->clock.RealSeconds());
}

std::string BackendServer::NameInRooms(const std::string& playFabId) {
  return state_->accessList.NameOf(playFabId);
}

bool BackendServer::HasInvited(const std::string& host, const std::string& playFabId) {
  return state_->accessList.IsGuest(host, playFabId);
}
