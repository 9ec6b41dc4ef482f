/*
 * Builds the reward items on the two pages that follow a match. Each page derives its list of
 * rewards from the match results and hands it to the shared ShowRewards, which waits for the
 * balance request and then creates one item per reward. The tournament page also shows the
 * leaderboard, so it needs its results from UpdateView before it is enabled; without them it
 * clears the badge and subscribes to nothing.
 */
#include "game/menu/results/reward_strips.h"

#include "engine/scene/template.h"
#include "engine/ui/canvas_group.h"
#include "game/account/own.h"
#include "game/match/match_results_info.h"
#include "game/widgets/tournament_badge.h"
#include "game/widgets/write_text.h"
#include "services/backend/records/match_rewards.h"

using AwardType = AwardBox::AwardType;

// --- one reward ---

void MatchRewards::TournamentRewardItemView::UpdateView(AwardType type, int amount) {
  constexpr float kNotGranted = 0.35f;
  // An unpaid reward arrives here as 0, so it stays visible at opacity 0.35 with the count 0.
  With<CanvasGroup>(Owner()).opacity = amount > 0 ? 1 : kNotGranted;
  WriteText(RewardItemCount, amount);
  ::Show(RewardCurrency_01, type == AwardType::Golds);
  ::Show(RewardCurrency_02, type == AwardType::Credits);
  ::Show(RewardItemGrenades, type == AwardType::Grenade);
  ::Show(RewardItemMedikits, type == AwardType::MedKit);
}

// --- shared by both pages ---

// Requests the balances first. Their answer comes after the one to the match's report, so by then isPaid is
// known.
void RewardStrip::ShowRewards(Component& controller, std::shared_ptr<MatchResultsInfo> results,
                              std::vector<Reward> rewards) {
  const auto show = [this, results = std::move(results), rewards = std::move(rewards)] {
    // Existing items mean the strip is already filled, so a second answer adds no duplicates.
    if (!torunamentRewardItemPrefab || !items.empty()) return;
    for (const Reward& reward : rewards) {
      SceneObject& item = Instantiate(*torunamentRewardItemPrefab, torunamentRewardContent.Get());
      items.emplace_back(item.Get<MatchRewards::TournamentRewardItemView>());
      items.back()->UpdateView(reward.kind, results->isPaid ? reward.amount : 0);
    }
  };
  // The same function serves both outcomes, so a failed balance request still shows the rewards.
  Own::Store().GetUserVirtualCurrency(IfAlive(&controller, show), IfAlive(&controller, show));
}

// --- after a tournament match ---

void MatchResultsTournamentController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
  ShowRewards(*this, mri, TournamentRewards(mri->TournamentScore));
}

void MatchResultsTournamentController::_OnEnable() {
  if (!mri) return OnLeaderboardInfoUpdated({});
  WriteText(View().curMatchScoreText, mri->TournamentScore);
  mri->OnLeaderboardInfoUpdated.Hear(this, &MatchResultsTournamentController::OnLeaderboardInfoUpdated);
  // Shows what has arrived before the page subscribed.
  OnLeaderboardInfoUpdated(mri->LeaderboardInfo);
}

void MatchResultsTournamentController::OnLeaderboardInfoUpdated(
    const std::optional<GameOn::GetMatchLeaderboardResponse>& info) {
  TournamentBadge& badge = *View().tournamentBadge;
  badge.Show(info ? &*info : nullptr);
  // Cleared after Show, so that the empty text is what remains.
  if (!info) badge.tournamentScore->text.clear();  // not known yet, or the request has failed
}

// --- after a match against monsters ---

void MatchResultGravemoorController::UpdateView(const std::shared_ptr<MatchResultsInfo>& matchResults) {
  ShowRewards(*this, matchResults, MonsterRewards(matchResults->EXP, matchResults->KilledWavesMorkins));
}
