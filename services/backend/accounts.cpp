// Signing in, identities, names and tickets.
#include "engine/base/text.h"
#include "engine/storage/crypto.h"
#include "services/backend/grants.h"
#include "services/backend/squads.h"
#include "services/shown_texts.h"

namespace {

constexpr int kShortestName = 3, kLongestName = 20;  // in 16-bit units, as the game counts them
constexpr std::size_t kLongestSocialName = 64;
constexpr int kTickets = 8;  // per account: the newest are valid

// An identity as it is stored: hashed, without the secret itself. The social network's token is "id.secret".
struct StoredIdentity {
  IdentityKind kind;
  // The secret stays empty for kinds other than the social network.
  std::string value, secret;
};

// Turns "12345.abc" of the social network into the value "12345" and the hash of "abc". Other
// kinds are hashed as a whole, so their value alone proves who is calling.
StoredIdentity Stored(const Identity& identity) {
  if (identity.kind == IdentityKind::UserName) Refuse(BackendError::kAccountNotFound, "User not found");
  if (identity.value.empty() || identity.value.size() > 512) {
    Refuse(BackendError::kInvalidParameters, "Invalid parameters", {{"value", {"empty or too long"}}});
  }
  if (identity.kind != IdentityKind::SocialNetwork)
    return {identity.kind, Crypto::Sha256Hex(identity.value), {}};
  // Only the first dot separates, so the secret may contain more of them. A dot at the start would
  // mean an empty id.
  const auto dot = identity.value.find('.');
  if (dot == std::string::npos || dot == 0) Refuse(BackendError::kWrongPassword, "Invalid access token");
  return {identity.kind, identity.value.substr(0, dot), Crypto::Sha256Hex(identity.value.substr(dot + 1))};
}

// Returns an identity's account, or an empty text. For social ids, the first secret seen is the valid one.
std::string AccountOf(BackendState& server, const StoredIdentity& identity) {
  auto row = server.data.Read("SELECT account, secret FROM identities WHERE kind = ? AND value = ?",
                              identity.kind, identity.value);
  if (!row.Next()) return {};
  // Checked even if the row has no account at present, so a released social id can be claimed
  // again only with its first secret.
  if (row.Text(1) != identity.secret) Refuse(BackendError::kWrongPassword, "Invalid access token");
  return row.Text(0);
}

void Attach(BackendState& server, const std::string& account, const StoredIdentity& identity,
            const std::string& socialName) {
  server.mustLast = true;  // without it, the player couldn't get back into the account
  // Replacing lets an identity that still has a row, such as a released social id, move to this
  // account.
  server.data.Run("INSERT OR REPLACE INTO identities VALUES (?, ?, ?, ?)", identity.kind, identity.value,
                  account, identity.secret);
  if (identity.kind == IdentityKind::SocialNetwork) {
    server.data.Run("UPDATE accounts SET social_id = ?, social_name = ? WHERE id = ?", identity.value,
                    ReadableText(socialName, kLongestSocialName), account);
  }
}

// Ids of the social network are public, so the row keeps its secret. Otherwise, the next client that sends
// the id would own it.
void Detach(BackendState& server, const std::string& account, IdentityKind kind) {
  if (kind == IdentityKind::SocialNetwork) {
    server.data.Run("UPDATE identities SET account = '' WHERE account = ? AND kind = ?", account, kind);
    server.data.Run("UPDATE accounts SET social_id = NULL, social_name = NULL WHERE id = ?", account);
  } else {
    // Other kinds have no separate secret to remember, so the whole row can go.
    server.data.Run("DELETE FROM identities WHERE account = ? AND kind = ?", account, kind);
  }
}

// Creates the account's row first, because the balances and data that follow belong to it. The id
// is 16 hexadecimal digits in upper case, and SetDisplayName relies on that case when it compares
// names with ids.
std::string NewAccount(BackendState& server, const std::string& country) {
  const std::string id = ToUpper(Crypto::ToHex(Crypto::RandomBytes(8)));
  server.data.Run("INSERT INTO accounts (id, created) VALUES (?, ?)", id, server.Now());
  BackendPlayer player(server, id);
  for (const auto& [code, amount] : server.economy.rules.startBalances) player.Credit(code, amount);
  PlayerSettingsData::PlayerInfo info;
  info.CountryCode = country;
  player.SetUserData("Info", JsonText(info));
  player.SetPrivate(kTournamentWins, 0);
  return id;
}

// Stores only the hash. The ticket itself exists just in the answer, so it can't be read back from
// the database later.
std::string NewTicket(BackendState& server, const std::string& account, const std::string& installation) {
  const std::string ticket = Crypto::RandomToken(), hash = Crypto::Sha256Hex(ticket);
  const double now = server.Now();
  // Tickets dated in the future count as older, too: the clock has been set back.
  server.data.Run("UPDATE tickets SET used = ?1 - 1 WHERE account = ?2 AND used > ?1", now, account);
  // Must come after the update above: at time 1000, a ticket dated 5000 has become 999, so the new
  // one sorts first and isn't deleted below.
  server.data.Run("INSERT INTO tickets VALUES (?, ?, ?, ?)", hash, account, installation, now);
  auto old = server.data.Read(
      "SELECT hash FROM tickets WHERE account = ? ORDER BY used DESC LIMIT -1 OFFSET ?", account, kTickets);
  // Collects the hashes first, so that no rows are deleted while the query is still reading them.
  // With nine tickets, the offset of eight leaves the oldest one.
  std::vector<std::string> ended;
  while (old.Next()) ended.push_back(old.Text(0));
  for (const std::string& one : ended) server.data.Run("DELETE FROM tickets WHERE hash = ?", one);
  // The cache changes only after the commit. Otherwise, an undone request would leave a ticket
  // there that the database doesn't have.
  server.afterCommit.push_back([&server, hash, account, ended] {
    server.knownTickets.Add(hash, account);
    for (const std::string& one : ended) server.knownTickets.Remove(one);
  });
  return ticket;
}

struct LoginArguments {
  Identity identity;
  bool create = false;
  std::string installation, country, socialName;  // added by BackendClient
  FIELDS(LoginArguments, identity, create, installation, country, socialName)
};

// Finds or creates the account, then gives out a ticket and records which installation signed in
// last. HasNewerGame compares tickets with that record, so the ticket and the account must get the
// same hash.
Json Login(Call& call) {
  const auto arguments = call.arguments.Record<LoginArguments>();
  const StoredIdentity identity = Stored(arguments.identity);
  std::string account = AccountOf(call.server, identity);
  // Also true for a social id that was unlinked: its row exists, but names no account.
  const bool isNew = account.empty();
  if (isNew) {
    // Without `create`, a client can find out whether an account exists without making one.
    if (!arguments.create) Refuse(BackendError::kAccountNotFound, "User not found");
    // Asked only when an account is about to be made, so ordinary sign-ins don't use up the
    // address's allowance.
    if (!call.server.newcomers.Take(call.address, call.server.clock.RealSeconds()))
      Refuse(BackendError::kTooManyRequests, "Too many new players from one address");
    account = NewAccount(call.server, ValidUtf8(arguments.country).substr(0, 2));
    Attach(call.server, account, identity, arguments.socialName);
  }
  const std::string installation = Crypto::Sha256Hex(arguments.installation);
  const std::string ticket = NewTicket(call.server, account, installation);
  ShortenWaits(call.server, account);
  call.server.data.Run("UPDATE accounts SET last_request = ? WHERE id = ?", call.server.Now(), account);
  // The condition makes the update match only if the installation differs, so the number of
  // changed rows tells whether this is another one. Signing in again from the same installation
  // keeps the squads.
  const bool isNewRun =
      call.server.data.Run("UPDATE accounts SET installation = ?1 WHERE id = ?2 AND installation <> ?1",
                           installation, account) > 0;
  if (isNewRun) Squads::EndAll(call, account);
  return LoginAnswer{account, ticket, isNew};
}

struct LinkArguments {
  Identity identity;
  bool force = false;
  std::string socialName;
  FIELDS(LinkArguments, identity, force, socialName)
};

// Gives the caller's account an identity. The secret has been checked by AccountOf before `force`
// matters, so force can take an identity from another account, but not with a wrong secret.
Json Link(Call& call) {
  const auto arguments = call.arguments.Record<LinkArguments>();
  const StoredIdentity identity = Stored(arguments.identity);
  const std::string owner = AccountOf(call.server, identity);
  if (!owner.empty() && owner != call.player.Id()) {
    if (!arguments.force) Refuse(BackendError::kRefused, "The identity is linked to another account");
    Detach(call.server, owner, identity.kind);
  }
  // Must come before Attach, or it would remove the new identity as well. It leaves the account
  // with one identity of this kind, and linking the same one again just refreshes the social name.
  Detach(call.server, call.player.Id(), identity.kind);
  Attach(call.server, call.player.Id(), identity, arguments.socialName);
  return nullptr;
}

Json Unlink(Call& call) {
  Detach(call.server, call.player.Id(), static_cast<IdentityKind>(call.arguments.Int("kind", 0, 5)));
  return nullptr;
}

// Expects the columns id, name, avatar, created, social_id and social_name in this order. Both
// queries that use it must keep to that.
AccountInfo ReadAccount(Database::Rows& row) {
  AccountInfo info{row.Text(0), row.Text(1), row.Text(2), DateTime::FromUnixSeconds(row.Number(3)), {}};
  if (!row.IsNull(4)) info.social = SocialInfo{row.Text(4), row.Text(5)};
  return info;
}

// Returns the same text for names that look the same: ignores case and variation selectors.
std::string NameKey(const std::string& name) {
  std::u32string characters = ToCodePoints(name);
  // These are the variation selectors, which change how the character before them is drawn. "MAX"
  // with or without one gives "max".
  std::erase_if(characters, [](char32_t c) { return c >= 0xFE00 && c <= 0xFE0F; });
  return ToLower(FromCodePoints(characters));
}

// Removes blanks at both ends and replaces the others with ordinary spaces, because they look the same.
std::string TidyName(const std::string& name) {
  std::u32string characters = ToCodePoints(name);
  // Comes before trimming, so that other kinds of blanks at the ends have become spaces by then.
  // Blanks inside are replaced one by one and keep their number.
  std::replace_if(characters.begin(), characters.end(), IsBlank, U' ');
  return Trim(FromCodePoints(characters));
}

// Older names may contain other blanks, so this also searches for the name as it is written.
Json AccountInfoOf(Call& call) {
  const std::string who = call.arguments.Text("player");
  // Only the first row is used. The order prefers a name that matches as written over one found by
  // id or in its tidied form.
  auto row = call.server.data.Read(
      "SELECT id, name, avatar, created, social_id, social_name FROM accounts "
      "WHERE id = ?1 OR name_key IN (?2, ?3) ORDER BY name_key = ?2 DESC",
      who, NameKey(who), NameKey(TidyName(who)));
  if (!row.Next()) Refuse(BackendError::kAccountNotFound, "User not found");
  AccountInfo info = ReadAccount(row);
  if (info.social) info.social->fullName.clear();  // private
  return info;
}

// Answers with one pair for each requested id, in the same order. The account is empty if the id
// is unknown or has been unlinked.
Json IdsOfSocialIds(Call& call) {
  std::vector<SocialIdPair> pairs;
  for (const std::string& id : call.arguments.Texts("ids")) {
    auto row = call.server.data.Read("SELECT account FROM identities WHERE kind = ? AND value = ?",
                                     IdentityKind::SocialNetwork, id);
    pairs.push_back({id, row.Next() ? row.Text(0) : std::string()});
  }
  return pairs;
}

void CheckName(const std::string& name) {
  int units = 0;
  const std::u32string characters = ToCodePoints(name);
  // Characters above U+FFFF take two 16-bit units, so a name of eleven emoji of that kind counts
  // as 22 and is too long.
  for (const char32_t c : characters) units += c > 0xFFFF ? 2 : 1;
  const bool isReadable = std::all_of(characters.begin(), characters.end(), IsReadable);
  if (!isReadable || units < kShortestName || units > kLongestName) {
    Refuse(BackendError::kInvalidParameters, "Invalid parameters",
           {{"DisplayName", {"3 to 20 readable characters"}}});
  }
}

Json SetDisplayName(Call& call) {
  const std::string name = TidyName(call.arguments.Text("name"));
  CheckName(name);
  const std::string key = NameKey(name);
  // Players without a name use their id.
  auto other = call.server.data.Read("SELECT 1 FROM accounts WHERE (name_key = ? OR id = ?) AND id <> ?", key,
                                     ToUpper(name), call.player.Id());
  // The player's own row is left out of the search, so "max" can become "Max".
  if (other.Next()) Refuse(BackendError::kRefused, "The display name is taken");
  call.server.data.Run("UPDATE accounts SET name = ?, name_key = ? WHERE id = ?", name, key,
                       call.player.Id());
  // Waits for the commit, so that the rooms never get a name that was undone. The name is copied
  // because this runs after the method has returned.
  call.server.afterCommit.push_back(
      [&list = call.server.accessList, account = call.player.Id(), name] { list.SetName(account, name); });
  return name;
}

// The first change is free. Later ones cost Golds; the payment remains valid until the name has really
// changed.
Json CanChangeNickname(Call& call) {
  // The name before the change identifies the payment. If "Max" pays, "max" is stored, and asking
  // again is free while the name is still Max. Once it is Leo, the stored text no longer matches
  // and the next change costs again. The answer is 0 for free, 1 for paid now and -1 if the
  // payment failed.
  const std::string name = ToLower(OwnAccount(call).displayName);
  // Either record is enough for the free change to count as used.
  const bool changed = call.player.Private(kRenamed) > 0 ||
                       call.player.Read<PlayerSettingsData::PlayerProgress>("Progress").NicknameChanged;
  if (!changed) {
    call.player.SetPrivate(kRenamed, 1);
    call.player.Change<PlayerSettingsData::PlayerProgress>(
        "Progress", [](auto& progress) { progress.NicknameChanged = true; });
    call.player.SetPrivateText("paidRename", name);
    return 0;
  }
  // An empty name must not count as paid, because it would equal an empty stored text.
  if (!name.empty() && call.player.PrivateText("paidRename") == name) return 0;
  if (!call.player.TryPay("GD", call.server.economy.rules.renamePrice)) return -1;
  call.player.SetPrivateText("paidRename", name);
  return 1;
}

Json SetAvatarUrl(Call& call) {
  const std::string address = call.arguments.Text("address", 512);
  const std::string& allowed = call.server.options.avatarAddresses;
  // An empty address is accepted and clears the picture. The check for an empty setting is needed
  // because every text starts with an empty one, so without it, any address would pass.
  if (!address.empty() && (allowed.empty() || !address.starts_with(allowed))) {
    Refuse(BackendError::kInvalidParameters, "Invalid parameters",
           {{"address", {"not a picture of the social network"}}});
  }
  call.server.data.Run("UPDATE accounts SET avatar = ? WHERE id = ?", address, call.player.Id());
  return nullptr;
}

// An account can only be in the rooms once: a new connection closes the old one. A game that was left running
// elsewhere must not close the connection of the current one.
Json RealtimeTicket(Call& call) {
  if (HasNewerGame(call, call.request.ticket)) Refuse(BackendError::kRefused, "Signed in elsewhere");
  // The access list is only in memory, so the name is put there before the player can enter a room
  // with the ticket.
  call.server.accessList.SetName(call.player.Id(), OwnAccount(call).displayName);
  return call.server.roomTickets.Issue(call.arguments.Text("applicationId"), call.player.Id(),
                                       call.server.clock.RealSeconds());
}

// Asks about the ticket in the arguments, not the one that the request was sent with.
Json CheckAlreadyLoggedIn(Call& call) {
  return HasNewerGame(call, call.arguments.Text("sessionTicket"));
}

}

// Compares the installation that got the ticket with the one that signed in last. If A signs in
// and then B, A's ticket may still be valid, but this returns true for it. An unknown ticket finds
// no row and gives false.
bool HasNewerGame(Call& call, const std::string& ticket) {
  auto row = call.server.data.Read(
      "SELECT 1 FROM tickets t JOIN accounts a ON a.id = t.account WHERE t.hash = ? AND t.installation <> "
      "a.installation",
      Crypto::Sha256Hex(ticket));
  return row.Next();
}

// Reads the row without checking that there is one, so the caller's account must exist.
AccountInfo OwnAccount(Call& call) {
  auto row = call.server.data.Read(
      "SELECT id, name, avatar, created, social_id, social_name FROM accounts WHERE id = ?",
      call.player.Id());
  row.Next();
  return ReadAccount(row);
}

void AddAccountOperations(Operations& operations) {
  operations["Login"] = {Login, true};
  operations["Link"] = {Link};
  operations["Unlink"] = {Unlink};
  operations["GetAccountInfo"] = {[](Call& call) -> Json { return OwnAccount(call); }};
  operations["AccountInfoOf"] = {AccountInfoOf};
  operations["IdsOfSocialIds"] = {IdsOfSocialIds};
  operations["SetDisplayName"] = {SetDisplayName};
  operations["SetAvatarUrl"] = {SetAvatarUrl};
  operations["RealtimeTicket"] = {RealtimeTicket};
}

void AddAccountScripts(Operations& scripts) {
  // The answer is a text that contains JSON, not an object, so the receiver has to parse it once
  // more.
  scripts["getVersion"] = {
      [](Call& call) -> Json { return JsonText(Json{{"version", call.server.options.applicationVersion}}); }};
  scripts["checkAlreadyLoggedIn"] = {CheckAlreadyLoggedIn};
  scripts["canChangeNickname"] = {CanChangeNickname};
}
