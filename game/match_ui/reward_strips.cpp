/*
 * Hands out the rewards of a match one after another and shows each as an item in a row.
 * StartRewards fills the queue and sends the user data; the callback makes the items and starts
 * the chain. GiveNext pairs the first unused item with the first queued reward, and the item's
 * OnRewardCompleted calls GiveNext again, until items or rewards run out.
 */
#include "game/match_ui/reward_strips.h"

#include "engine/scene/template.h"
#include "engine/ui/canvas_group.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/catalogue/match_rewards.h"
#include "game/match_ui/match_results_info.h"
#include "game/match_ui/write_text.h"
#include "game/tournament/tournament_badge.h"

using AwardType = AwardBox::AwardType;

// --- one reward ---

void MatchRewards::TournamentRewardItemView::UpdateView(AwardType type, int amount) {
  constexpr float kNotGranted = 0.35f;
  With<CanvasGroup>(Owner()).opacity = amount > 0 ? 1 : kNotGranted;
  WriteText(RewardItemCount, amount);
  ::Show(RewardCurrency_01, type == AwardType::Golds);
  ::Show(RewardCurrency_02, type == AwardType::Credits);
  ::Show(RewardItemGrenades, type == AwardType::Grenade);
  ::Show(RewardItemMedikits, type == AwardType::MedKit);
}

void MatchRewards::TournamentRewardItemController::Reward(bool getInfo, AwardType type, int amount) {
  // Each item is good for one call. The cleared flag is also how GiveNext knows to pass over it.
  if (!std::exchange(CanReward, false)) return;
  if (type < AwardType::Credits)
    return Log::Warning("TorunamentRewardItemController.Reward() undefined type " +
                        std::string(EnumName(type)));
  auto& backend = *PlayFabManager::Instance();
  const bool isClaimed = amount > 0 && backend.IsClientAuthenticated();
  // The amount is shown before the store has answered; a refusal sets it back to 0 below.
  View().UpdateView(type, isClaimed ? amount : 0);
  // There is nothing to fetch for an amount of 0, so the next item has its turn at once.
  if (amount < 1) return OnRewardCompleted();
  if (!isClaimed) return;  // no answer would come, for the others neither
  const auto answered = [this, type](bool granted) {
    if (!granted) View().UpdateView(type, 0);
    // Called after a refusal too, so that one denied reward doesn't hold up the rest.
    OnRewardCompleted();
  };
  backend.PlayFabStore().GetReward(EncodeReward({type, amount}), "", -1, getInfo, IfAlive(this, answered));
}

// --- both strips ---

void RewardStrip::StartRewards(Component& controller, const std::vector<Reward>& rewards) {
  itemTypes.assign(rewards.begin(), rewards.end());
  PlayFabManager::Instance()->SendUserData(IfAlive(&controller, [this] {
    MakeItems();
    GiveNext();
  }));
}

void RewardStrip::MakeItems() {
  if (!torunamentRewardItemPrefab || !items.empty()) return;
  for (std::size_t i = 0; i < itemTypes.size(); ++i) {
    SceneObject& item = Instantiate(*torunamentRewardItemPrefab, torunamentRewardContent.Get());
    // Hidden until GiveNext reaches it, so the row grows reward by reward.
    item.SetActive(false);
    items.emplace_back(item.Get<MatchRewards::TournamentRewardItemController>());
  }
}

void RewardStrip::GiveNext() {
  const auto next = std::ranges::find_if(items, [](const auto& item) { return item->CanReward; });
  if (next == items.end() || itemTypes.empty()) return;
  const Reward reward = itemTypes.front();
  // Taken off the queue before Reward runs, because that may call GiveNext again before it
  // returns, as it does for an amount of 0.
  itemTypes.pop_front();
  auto& item = **next;
  item.Owner().SetActive(true);
  item.OnRewardCompleted = [this] { GiveNext(); };
  // The first argument, getInfo, is true for the last item alone: three items pass false, false,
  // true.
  item.Reward(next + 1 == items.end(), reward.kind, reward.amount);
}

// --- after a tournament match ---

void MatchResultsTournamentController::UpdateView(std::shared_ptr<MatchResultsInfo> matchResults) {
  mri = std::move(matchResults);
  StartRewards(*this, TournamentRewards(mri->TournamentScore));
}

void MatchResultsTournamentController::_OnEnable() {
  // UpdateView has to come before the page is enabled, or the badge is shown without data.
  if (!mri) return OnLeaderboardInfoUpdated({});
  WriteText(View().curMatchScoreText, mri->TournamentScore);
  mri->OnLeaderboardInfoUpdated.Hear(this, &MatchResultsTournamentController::OnLeaderboardInfoUpdated);
  // The event tells only of later changes, so what has already arrived is shown by hand.
  OnLeaderboardInfoUpdated(mri->LeaderboardInfo);
}

void MatchResultsTournamentController::OnLeaderboardInfoUpdated(
    const std::optional<GameOn::GetMatchLeaderboardResponse>& info) {
  View().tournamentBadge->Show(info ? &*info : nullptr);
}

// --- after a match against monsters ---

void MatchResultGravemoorController::UpdateView(const std::shared_ptr<MatchResultsInfo>& matchResults) {
  StartRewards(*this, MonsterRewards(matchResults->EXP, matchResults->KilledWavesMorkins));
}
