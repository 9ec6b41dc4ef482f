#include "game/match_ui/reward_strips.h"

void MatchRewards::TournamentRewardItemController::Reward(bool, AwardBox::AwardType, int) {}

void MatchResultsTournamentView::SetTournamentLeaderboardRank(int, int, int) {}
void MatchResultsTournamentController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
}
void MatchResultsTournamentController::OnLeaderboardInfoUpdated(
    std::optional<GameOn::GetMatchLeaderboardResponse>) {}
void MatchResultsTournamentController::_OnEnable() {}
void MatchResultsTournamentController::_OnDisable() {}

void MatchResultGravemoorController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
}
