/*
 * Turns a leaderboard answer into the score text and one of six rank displays. Show picks the
 * score to compare with, and SetTournamentLeaderboardRank switches the objects so that exactly one
 * is active for whatever rank it gets.
 */
#include "game/tournament/tournament_badge.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"

namespace {

constexpr int kNumberedPlaces = 25, kMedals = 3;

}

void TournamentBadge::Show(const GameOn::GetMatchLeaderboardResponse* leaderboard) {
  if (!leaderboard || !leaderboard->currentPlayer) {
    tournamentScore->text = "0";
    // Rank 0 selects the display for no rank; the scores 1 and 1 are only fillers there.
    return SetTournamentLeaderboardRank(0, 1, 1);
  }
  const auto& player = *leaderboard->currentPlayer;
  const auto& others = leaderboard->leaderboard;
  tournamentScore->text = ToText(player.score);
  // Entry 24 is the 25th place only if the board starts at rank 1 and is sorted.
  const int reference = std::ssize(others) >= kNumberedPlaces ? others[kNumberedPlaces - 1].score : 0;
  // Keeps a reference of 0 from becoming the divisor of the share.
  if (reference <= 0 && player.rank > kNumberedPlaces) return SetTournamentLeaderboardRank(player.rank, 1, 1);
  SetTournamentLeaderboardRank(player.rank, player.score, reference);
}

void TournamentBadge::SetTournamentLeaderboardRank(int rank, int score, int score100) {
  leaderboardRank1->SetActive(rank == 1);
  leaderboardRank2->SetActive(rank == 2);
  leaderboardRank3->SetActive(rank == 3);
  leaderboardRankNone->SetActive(rank < 1);
  leaderboardRank4_100->SetActive(rank > kMedals && rank <= kNumberedPlaces);
  leaderboardRankPercent->SetActive(rank > kNumberedPlaces);
  if (rank > kNumberedPlaces) {
    // Rank 40 with 30 points against 120 gives 0.25, shown as 25.
    const float share = static_cast<float>(score) / static_cast<float>(score100);
    leaderboardRankPercentText->text = ToText(static_cast<int>(std::nearbyint(share * 100)));
  } else if (rank >= 1) {
    leaderboardRank1_100Text->text = ToText(rank);
  }
}
