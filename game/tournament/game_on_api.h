// The player's account at the tournament service.
#pragma once

#include "game/framework/core/singletons.h"

class GameOnAPI : public DontDestroyMonoSingleton<GameOnAPI> {
 public:
  bool PlayerRegistred();  // looks for the token on this device first, then in the profile
  const std::string& PlayerToken() const { return playerToken; }
  const std::string& SessionId() const { return sessionId; }  // both are empty before the authentication
  const std::string& SessionApiKey() const { return sessionApiKey; }

 private:
  std::string playerToken, sessionId, sessionApiKey;  // credentials: never logged
};
