// What one match has brought. The round clock fills it at the end; all result pages read it.
#pragma once

#include "engine/base/event.h"
#include "services/tournaments/records.h"

struct MatchResultsInfo {
  int Rating = 0;  // by how much it changed
  int OldLevel = 0;
  std::int64_t OldEXP = 0;
  int EXP = 0, BoostEXP = 0, AdEXP = 0;   // of the match, by a booster, for a video
  int RewardsLogicId = 3;                 // how many boxes one may open: 1 the most
  int BoostExperienceLateActivation = 0;  // what a booster bought after the match would bring
  int KilledWavesMorkins = 0;             // waves survived
  int TournamentScore = 0;
  Event<std::optional<GameOn::GetMatchLeaderboardResponse>> OnLeaderboardInfoUpdated;
  std::optional<GameOn::GetMatchLeaderboardResponse> LeaderboardInfo;
  Event<int> OnGetBestScoreLeaderboard;            // the best in the world
  bool isPaid = true;                              // by its score; false: the service has refused it
  bool forceFinish = false;                        // all others had left
  bool NewRecord = false, NewWorldRecord = false;  // against the monsters
};
