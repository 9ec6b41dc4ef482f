// What the winners of a tournament get.
#pragma once

#include "services/tournaments/entries.h"
#include "services/tournaments/schedule.h"

class TournamentAwards {
 public:
  TournamentAwards(Database& data, const TournamentSchedule& schedule, TournamentEntries& entries);

  // Once, when late scores count no more: each player in a bundle's range gets its container.
  void Rank(int cup);
  void ForgetRanks(int cup);  // a score has come after all: the clock had run ahead
  std::vector<GameOn::AwardedPrize> Open(int cup, const std::string& player);  // not yet fulfilled
  bool Won(int cup, const std::string& player);

  // An award can be claimed again until it is fulfilled. None: not this player's, or fulfilled.
  enum class Step { Claim, Fulfill };
  std::optional<GameOn::Prize> Take(const std::string& player, const std::string& awardId, Step step);

 private:
  Database& data_;
  const TournamentSchedule& schedule_;
  TournamentEntries& entries_;
};
