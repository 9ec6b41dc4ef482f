/*
 * Connects tokens with players, sessions and accounts. OpenSession finds or creates the token's
 * player and returns a new session id and key; Find takes both, returns the player and extends the
 * session. SetAccount links a player to an account, and only that link lets their scores appear on
 * the leaderboard. Tokens and keys are hashed before they are stored or compared, so the tables
 * can't give them back.
 */
#include "services/tournaments/players.h"

#include "engine/storage/crypto.h"

namespace {

constexpr double kSessionDays = 30;  // without use, until a session expires

constexpr Sql kPlayersSchema = R"(
  CREATE TABLE IF NOT EXISTS cup_players (
    id TEXT PRIMARY KEY, token_hash TEXT UNIQUE NOT NULL, name TEXT NOT NULL DEFAULT '') WITHOUT ROWID;
  CREATE TABLE IF NOT EXISTS cup_sessions (
    id TEXT PRIMARY KEY, key_hash TEXT NOT NULL, player TEXT NOT NULL, used REAL NOT NULL) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS cup_sessions_by_use ON cup_sessions (used);
  CREATE TABLE IF NOT EXISTS cup_members (
    player TEXT PRIMARY KEY, account TEXT UNIQUE NOT NULL) WITHOUT ROWID;
)";

}

TournamentPlayers::TournamentPlayers(Database& data, const Clock& clock) : data_(data), clock_(clock) {
  data.Tables(kPlayersSchema);
}

std::string TournamentPlayers::Create(const std::string& token) {
  std::string id = "e-" + Crypto::ToHex(Crypto::RandomBytes(8));
  data_.Run("INSERT INTO cup_players (id, token_hash) VALUES (?, ?)", id, Crypto::Sha256Hex(token));
  return id;
}

// An unknown token creates a new player, because a game registers only once.
TournamentPlayers::Session TournamentPlayers::OpenSession(const std::string& token, const std::string& name) {
  auto row = data_.Read("SELECT id FROM cup_players WHERE token_hash = ?", Crypto::Sha256Hex(token));
  const std::string player = row.Next() ? row.Text(0) : Create(token);
  data_.Run("UPDATE cup_players SET name = ? WHERE id = ?", name, player);

  const DateTime now = clock_.Utc();
  // Expired sessions are deleted only here, which is why Find checks the age itself.
  data_.Run("DELETE FROM cup_sessions WHERE used < ?", now.UnixSeconds() - kSessionDays * 86400);
  // The expiration returned is the earliest possible one, because Find renews the session: one
  // last used on day 20 works until day 50.
  Session session{Crypto::RandomToken(), Crypto::RandomToken(), now + TimeSpan::FromDays(kSessionDays)};
  data_.Run("INSERT INTO cup_sessions VALUES (?, ?, ?, ?)", Crypto::Sha256Hex(session.id),
            Crypto::Sha256Hex(session.key), player, now.UnixSeconds());
  return session;
}

std::string TournamentPlayers::Find(const std::string& sessionId, const std::string& key) {
  const double now = clock_.Utc().UnixSeconds();
  const std::string id = Crypto::Sha256Hex(sessionId);
  auto row = data_.Read("SELECT player, key_hash, used FROM cup_sessions WHERE id = ?", id);
  // A wrong key gets the same empty answer as an unknown session, and doesn't renew it.
  if (!row.Next() || row.Text(1) != Crypto::Sha256Hex(key)) return {};
  if (now - row.Number(2) > kSessionDays * 86400) return {};
  std::string player = row.Text(0);
  data_.Run("UPDATE cup_sessions SET used = ? WHERE id = ?", now, id);
  return player;
}

std::string TournamentPlayers::NameOf(const std::string& player) {
  auto row = data_.Read("SELECT name FROM cup_players WHERE id = ?", player);
  return row.Next() ? row.Text(0) : "";
}

void TournamentPlayers::SetAccount(const std::string& token, const std::string& account) {
  // REPLACE removes the rows that collide on either column: the account's previous player and the
  // player's previous account. An unknown token selects no row, so nothing changes.
  data_.Run("INSERT OR REPLACE INTO cup_members SELECT id, ? FROM cup_players WHERE token_hash = ?", account,
            Crypto::Sha256Hex(token));
}

std::string TournamentPlayers::AccountOf(const std::string& player) {
  auto row = data_.Read("SELECT account FROM cup_members WHERE player = ?", player);
  return row.Next() ? row.Text(0) : "";
}
