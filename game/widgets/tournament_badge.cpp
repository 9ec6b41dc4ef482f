/*
 * Turns a leaderboard answer into a badge. The first Show finds the player and the score that
 * counts as 100 %, the second handles a missing one, and SetTournamentLeaderboardRank activates
 * the object that fits the place.
 */
#include "game/widgets/tournament_badge.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"

namespace {

constexpr int kMedals = 3, kMeasure = 25;  // kMeasure: the place whose score counts as 100 %

}

void TournamentBadge::Show(const GameOn::GetMatchLeaderboardResponse* leaderboard) {
  if (!leaderboard || !leaderboard->currentPlayer) return Show(GameOn::LeaderboardItem(), 0);
  const auto& others = leaderboard->leaderboard;
  // Index 24 holds the 25th entry; a shorter list gives 0.
  Show(*leaderboard->currentPlayer, std::ssize(others) >= kMeasure ? others[kMeasure - 1].score : 0);
}

void TournamentBadge::Show(const GameOn::LeaderboardItem& player, int score100) {
  tournamentScore->text = ToText(player.score);
  // Avoids dividing by zero: 1 of 1 shows 100 for places beyond the numbered ones.
  if (score100 <= 0) return SetTournamentLeaderboardRank(player.rank, 1, 1);
  SetTournamentLeaderboardRank(player.rank, player.score, score100);
}

void TournamentBadge::SetTournamentLeaderboardRank(int rank, int score, int score100) {
  leaderboardRank1->SetActive(rank == 1);
  leaderboardRank2->SetActive(rank == 2);
  leaderboardRank3->SetActive(rank == 3);
  // A rank below 1 means no place, and neither rank text is changed then.
  leaderboardRankNone->SetActive(rank < 1);
  leaderboardRank4_100->SetActive(rank > kMedals && rank <= numberedPlaces);
  leaderboardRankPercent->SetActive(rank > numberedPlaces);
  if (rank > numberedPlaces) {
    // A score of 340 against 400 gives 0.85 and shows 85.
    const float share = static_cast<float>(score) / static_cast<float>(score100);
    leaderboardRankPercentText->text = ToText(static_cast<int>(std::nearbyint(share * 100)));
  } else if (rank >= 1) {
    leaderboardRank1_100Text->text = ToText(rank);
  }
}
