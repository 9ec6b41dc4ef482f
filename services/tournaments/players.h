// The players of tournaments, identified by tokens, and their sessions. Only hashes of secrets are stored.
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

  std::string Create(const std::string& token);  // returns the new player's id
  Session OpenSession(const std::string& token, const std::string& name);
  std::string Find(const std::string& sessionId, const std::string& key);  // empty if unknown or expired
  std::string NameOf(const std::string& player);
  // Makes the token's player the account's only one. Its earlier players no longer belong to any account.
  void SetAccount(const std::string& token, const std::string& account);
  std::string AccountOf(const std::string& player);  // empty if there is none

 private:
  Database& data_;
  const Clock& clock_;
};
