// The player's account at the tournament service.
#pragma once

#include "game/framework/core/singletons.h"
#include "services/tournaments/records.h"

struct GameOnAPIError {
  int code = 0;  // the HTTP status, or 0 when nothing was sent
  std::string message;
};

class GameOnAPI : public DontDestroyMonoSingleton<GameOnAPI> {
 public:
  bool PlayerRegistred();  // looks for the token on this device first, then in the profile
  const std::string& PlayerToken() const { return playerToken; }
  const std::string& SessionId() const { return sessionId; }  // both are empty before the authentication
  const std::string& SessionApiKey() const { return sessionApiKey; }

  // Both callbacks may be absent. Without a match or a session nothing is sent.
  using OnError = std::function<void(const GameOnAPIError&)>;
  void SubmitScore(const std::string& mid, std::int64_t score, std::function<void()> onSuccess = {},
                   const OnError& onError = {});
  void GetLeaderboard(const std::string& mid,
                      std::function<void(const GameOn::GetMatchLeaderboardResponse&)> onSuccess,
                      const OnError& onError);

 private:
  std::string playerToken, sessionId, sessionApiKey;  // credentials: never logged
};
