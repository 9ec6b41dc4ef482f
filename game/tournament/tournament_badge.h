// A player's score in the running tournament, and his place: a medal for the first three, then its
// number. Beyond the numbered ones he reads what share of the 25th one's score he has.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/tournaments/records.h"

class Text;

class TournamentBadge : public Component {
 public:
  Ref<Text> tournamentScore;
  Ref<SceneObject> leaderboardRankNone, leaderboardRank1, leaderboardRank2, leaderboardRank3,
      leaderboardRank4_100, leaderboardRankPercent;
  Ref<Text> leaderboardRank1_100Text, leaderboardRankPercentText;
  int numberedPlaces = 25;

  void Show(const GameOn::GetMatchLeaderboardResponse* leaderboard);  // none: no answer yet
  void Show(const GameOn::LeaderboardItem& player, int score100);     // of the 25th one; 0: there is none
  void SetTournamentLeaderboardRank(int rank, int score, int score100);

  FIELDS(TournamentBadge, tournamentScore, leaderboardRankNone, leaderboardRank1, leaderboardRank2,
         leaderboardRank3, leaderboardRank4_100, leaderboardRankPercent, leaderboardRank1_100Text,
         leaderboardRankPercentText)
};
