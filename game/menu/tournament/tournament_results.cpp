/*
 * Shows how a tournament ended and lets the player claim what they won. The completed popup offers
 * either claiming or closing, depending on the match details set beforehand. Claiming builds the
 * list of rewards, reserves a turn in PopupQueue and sends the request; success fills that turn
 * with the rewards, and failure gives it up. Showing the leaderboard result also marks the
 * tournament as seen in the profile.
 */
#include "game/menu/tournament/tournament_results.h"

#include "engine/ui/text.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/hub/popup_queue.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/widgets/tournament_badge.h"

namespace {

CrateOptionItem ItemWon(const std::string& itemId) {
  const auto* item = Own::Store().GetItemFromCatalog(itemId);
  // An item missing from the catalogue is still listed, just without the weapon type.
  const bool isWeapon = item && item->HasTag("Weapon");
  return RewardOf({itemId, isWeapon ? "Weapon" : "", 1});
}

// For prizes that the player already owns, they get gold instead.
void AddContents(std::vector<CrateOptionItem>& won, const ContainerInitSettings& container,
                 int goldsForOwned) {
  // Adds the gold up into one entry. With three items, two of them owned, and goldsForOwned 50,
  // the list gets one item and a single entry of 100.
  int golds = 0;
  for (const std::string& id : *container.Items) {
    if (Own::Store().HasItemInInventoty(id)) {
      golds += goldsForOwned;
    } else {
      won.push_back(ItemWon(id));
    }
  }
  if (golds > 0) won.push_back({PlayerCurrencyType::Golds, {}, CratesSlotTypes::Golds, golds});
}

}

// --- the end of a tournament ---

void PopupTournamentCompletedView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const bool hasPrizes = matchDetailsResponse && !matchDetailsResponse->awardedPrizes.empty();
  ClaimButton->SetActive(hasPrizes);
  GotItButton->SetActive(!hasPrizes);
  GameOnManager::resultsInProcess = false;
}

void PopupTournamentCompletedView::OnLeaderboardInfoUpdated(const GameOn::GetMatchLeaderboardResponse* info) {
  // Comes before the checks, so the badge is updated even if the result is unknown. The tournament
  // then stays unseen in the profile.
  badge->Show(info);
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  if (!info || !profile || profile->Tournament.lastTournament.empty()) return;
  profile->Tournament.lastTournament.clear();  // the player has seen its results
  backend.SetUserData("Tournament", JsonText(profile->Tournament), true);
}

// Lists the prizes before claiming them, because the list depends on what the player already owned.
void PopupTournamentCompletedView::OnBtnClaimClick() {
  Close();
  if (!matchDetailsResponse) return;
  std::vector<std::string> ids;
  std::vector<CrateOptionItem> won;
  for (const auto& prize : matchDetailsResponse->awardedPrizes) {
    // Each prize is claimed by its id, even if its container is unknown and it can't be listed.
    ids.push_back(prize.awardedPrizeId);
    if (const auto container = PrizeContainer(prize.prizeTitle)) AddContents(won, *container, goldsForOwned);
  }
  // Holds its own copy of the list, because the answer comes after this method has returned.
  const auto claimed = [this, won] { OnClaimPrizesSuccess(won); };
  PopupQueue::Expect(PopupQueue::Turn::Reward);
  Own::Store().ClaimPrizes(
      ids, IfAlive(this, claimed),
      Refused(IfAlive(this, [this] { OnClaimPrizesFail(); }), "alert_claim_prizes_fail_title"));
}

void PopupTournamentCompletedView::OnClaimPrizesSuccess(const std::vector<CrateOptionItem>& won) {
  Log::Write("OnClaimPrizesSuccess");
  // The prizes are spent: with the details gone, another click on claim would just close the
  // popup.
  matchDetailsResponse.reset();
  Own::Store().GetCombinedInfo();  // so that the player can wear a new skin immediately
  PopupQueue::Add(PopupQueue::Turn::Reward, [won] { ShowRewards(won); });
}

void PopupTournamentCompletedView::OnClaimPrizesFail() {
  Log::Write("OnClaimPrizesFail");
  matchDetailsResponse.reset();
  PopupQueue::Drop(PopupQueue::Turn::Reward);
}

// --- the prizes ---

void PopupTournamentRewardsView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  std::size_t range = 0;
  rewards.Fit(PrizesOf(GameOnManager::CurrentTournamentInfo), [&](auto& tile, const auto& prize) {
    tile.FillItem(prize);
    // The index stops at the last medal: ranges 0, 1 and 2 get their own colours, and range 3 gets
    // min(3, 2) = 2.
    tile.View()._rank->color = medals[std::min(range++, medals.size() - 1)];
  });
}
