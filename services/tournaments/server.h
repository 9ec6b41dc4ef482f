// The tournament service. It speaks HTTP, because the game's client does. Paths are relative to the base
// address, which ends in "/v1".
#pragma once

#include "engine/base/clock.h"
#include "engine/net/http_message.h"
#include "engine/storage/database.h"
#include "services/room_stays.h"
#include "services/tournaments/schedule.h"

struct TournamentOptions {
  std::string gameKey;         // sent by games that don't have a session yet
  RoomStays* stays = nullptr;  // limits scores to the time spent in rooms; null: to the time passed
};

class TournamentServer {
 public:
  TournamentServer(Database& data, const TournamentTable& table, const Clock& clock,
                   TournamentOptions options);
  ~TournamentServer();

  HttpAnswer Handle(const HttpRequest& request);  // never throws; one call at a time

  // Called by the backend while an account takes part in a tournament: assigns the token's player to the
  // account. Players without an account have no position on the leaderboard and win nothing.
  void Enroll(const std::string& token, const std::string& account);

  // Called by the backend, which grants the prizes. Claim returns the session's awards that haven't been
  // granted yet; Fulfill marks them as granted.
  struct Award {
    std::string awardedPrizeId, container, match, player;
  };
  std::optional<std::vector<Award>> Claim(
      const std::string& sessionId, const std::string& sessionKey,
      const std::vector<std::string>& awardedPrizeIds);  // empty if the session is unknown
  void Fulfill(const std::string& sessionId, const std::string& sessionKey,
               const std::vector<std::string>& awardedPrizeIds);

 private:
  struct State;
  std::unique_ptr<State> state_;
};
