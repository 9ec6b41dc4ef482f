// A player's score and place in the current tournament. The first three places get a medal, the next ones
// show their number, and the rest show the player's score as a percentage of the 25th player's.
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

  void Show(const GameOn::GetMatchLeaderboardResponse* leaderboard);  // null: no answer yet
  // `score100` is the 25th player's score, or 0 if there is none.
  void Show(const GameOn::LeaderboardItem& player, int score100);
  void SetTournamentLeaderboardRank(int rank, int score, int score100);

  FIELDS(TournamentBadge, tournamentScore, leaderboardRankNone, leaderboardRank1, leaderboardRank2,
         leaderboardRank3, leaderboardRank4_100, leaderboardRankPercent, leaderboardRank1_100Text,
         leaderboardRankPercentText)
};
