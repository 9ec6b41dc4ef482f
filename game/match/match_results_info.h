// The results of one match. The round's clock fills them in at the end, and all result pages read them.
#pragma once

#include "engine/base/event.h"
#include "services/tournaments/records.h"

struct MatchResultsInfo {
  int Rating = 0;  // the change of the rating
  int OldLevel = 0;
  std::int64_t OldEXP = 0;
  int EXP = 0, BoostEXP = 0, AdEXP = 0;   // experience from the match, from a booster and for a video
  int RewardsLogicId = 3;                 // determines how many boxes the player may open; 1: the most
  int BoostExperienceLateActivation = 0;  // what a booster bought after the match would add
  int KilledWavesMorkins = 0;             // the number of waves survived
  int TournamentScore = 0;
  Event<std::optional<GameOn::GetMatchLeaderboardResponse>> OnLeaderboardInfoUpdated;
  std::optional<GameOn::GetMatchLeaderboardResponse> LeaderboardInfo;
  Event<int> OnGetBestScoreLeaderboard;            // raised with the world's best score
  bool isPaid = true;                              // false: the service has refused to pay the rewards
  bool forceFinish = false;                        // the match ended early because all others had left
  bool NewRecord = false, NewWorldRecord = false;  // against monsters
};
