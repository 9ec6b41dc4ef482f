// Who plays in tournaments: players by their token, and their sessions. Of secrets only hashes are stored.
#pragma once

#include "engine/base/clock.h"
#include "engine/storage/database.h"

class TournamentPlayers {
 public:
  struct Session {
    std::string id, key;
    DateTime expiration;
  };

  TournamentPlayers(Database& data, const Clock& clock);

  std::string Create(const std::string& token);  // gives the new player's id
  Session OpenSession(const std::string& token, const std::string& name);
  std::string Find(const std::string& sessionId, const std::string& key);  // empty: unknown or run out
  std::string NameOf(const std::string& player);
  // The token's player is from now on the account's only one: the others that it had are nobody's.
  void SetAccount(const std::string& token, const std::string& account);
  std::string AccountOf(const std::string& player);  // empty: he has none

 private:
  Database& data_;
  const Clock& clock_;
};
