// The prizes that players win in tournaments.
#pragma once

#include "services/tournaments/entries.h"
#include "services/tournaments/schedule.h"

class TournamentAwards {
 public:
  TournamentAwards(Database& data, const TournamentSchedule& schedule, TournamentEntries& entries);

  // Awards the prizes, once per tournament: each player whose rank is in a prize's range gets its container.
  // Call it when late scores no longer count.
  void Rank(int cup);
  void ForgetRanks(int cup);  // call it if a score arrives after all, because the clock had run ahead
  std::vector<GameOn::AwardedPrize> Open(int cup, const std::string& player);  // awards not fulfilled yet
  bool Won(int cup, const std::string& player);

  // An award can be claimed repeatedly until it is fulfilled. Empty if it isn't this player's or has been
  // fulfilled.
  enum class Step { Claim, Fulfill };
  std::optional<GameOn::Prize> Take(const std::string& player, const std::string& awardId, Step step);

 private:
  Database& data_;
  const TournamentSchedule& schedule_;
  TournamentEntries& entries_;
};
