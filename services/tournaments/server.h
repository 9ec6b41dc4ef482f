// The tournament service. It speaks HTTP, since the game's client does; the paths follow the base address
// ".../v1".
#pragma once

#include "engine/base/clock.h"
#include "engine/net/http_message.h"
#include "engine/storage/database.h"
#include "services/room_stays.h"
#include "services/tournaments/schedule.h"

struct TournamentOptions {
  std::string gameKey;         // what a game shows before it has a session
  RoomStays* stays = nullptr;  // of accounts, since their last scores; none: all time may have been played
};

class TournamentServer {
 public:
  TournamentServer(Database& data, const TournamentTable& table, const Clock& clock,
                   TournamentOptions options);
  ~TournamentServer();

  HttpAnswer Handle(const HttpRequest& request);  // never throws; one call at a time

  // For the backend, while an account takes part in a tournament: who its player is. Others have no place on
  // the board and win nothing.
  void Enroll(const std::string& token, const std::string& account);

  // For the backend, which grants the prizes: the awards of this session that are still to be had, and the
  // note that they were granted.
  struct Award {
    std::string awardedPrizeId, container, match, player;
  };
  std::optional<std::vector<Award>> Claim(
      const std::string& sessionId, const std::string& sessionKey,
      const std::vector<std::string>& awardedPrizeIds);  // none: unknown session
  void Fulfill(const std::string& sessionId, const std::string& sessionKey,
               const std::vector<std::string>& awardedPrizeIds);

 private:
  struct State;
  std::unique_ptr<State> state_;
};
