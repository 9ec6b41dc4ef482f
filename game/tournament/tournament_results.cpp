/*
 * Shows how a tournament ended, claims the prizes won in it, and lists what its places bring. Both
 * popups find a prize's contents by matching its title with the ItemId of a container in the
 * catalogue. For a claim, matchDetailsResponse must be set before the popup is enabled; it picks
 * the button, supplies the prize ids, and is dropped once the claim has been answered.
 */
#include "game/tournament/tournament_results.h"

#include "game/backend/account/playfab_manager.h"
#include "game/framework/services/localization.h"
#include "game/menu/store/store_popups.h"
#include "game/tournament/game_on_manager.h"
#include "game/tournament/tournament_badge.h"
#include "services/device/dialogs.h"

namespace {

constexpr int kGoldsForOwned = 1500;

// A prize is named after its container in the catalogue.
std::shared_ptr<ContainerInitSettings> ContainerOf(const std::string& prizeTitle) {
  std::vector<std::shared_ptr<ContainerInitSettings>> containers;
  PlayFabManager::Instance()->TryGetItemInitSettings("GameOnContainers", containers);
  const auto found =
      std::ranges::find_if(containers, [&](const auto& one) { return one->ItemId == prizeTitle; });
  // Null when no container has this title; both callers then leave the prize out of what they
  // show.
  return found == containers.end() ? nullptr : *found;
}

CrateOptionItem ItemWon(const std::string& itemId) {
  const auto* item = PlayFabManager::Instance()->PlayFabStore().GetItemFromCatalog(itemId);
  // An item that the catalogue doesn't know still gets an entry, with the slot type None.
  const bool isWeapon = item && std::ranges::count(item->Tags, "Weapon") > 0;
  return {itemId, {}, isWeapon ? CratesSlotTypes::Weapon : CratesSlotTypes::None, 1};
}

// What he has already, he gets as Golds.
void AddContents(std::vector<CrateOptionItem>& won, const ContainerInitSettings& container) {
  // Golds are summed into one entry at the end: of three items with two already owned, the list
  // gets the new item and 3000 Golds. Items must be set, as it is dereferenced here.
  int golds = 0;
  for (const std::string& id : *container.Items) {
    if (PlayFabManager::Instance()->PlayFabStore().HasItemInInventoty(id)) {
      golds += kGoldsForOwned;
    } else {
      won.push_back(ItemWon(id));
    }
  }
  if (golds > 0) won.push_back({PlayerCurrencyType::Golds, {}, CratesSlotTypes::Golds, golds});
}

TournamentRewardData RewardOf(const GameOn::PrizeBundle& bundle, const ContainerInitSettings& container) {
  TournamentRewardData data;
  data.itemID = container.ItemId;
  data.itemName = container.DisplayName;
  data.itemDesc = container.Description;
  data.rankFrom = bundle.rankFrom;
  data.rankTo = bundle.rankTo;
  data.takeDescFromItems = container.takeDescFromItems;
  data.Items = *container.Items;
  data.SetItemSpriteName(container.PreviewIcon);
  return data;
}

}

// --- the end of a tournament ---

void PopupTournamentCompletedView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const bool hasPrizes = matchDetailsResponse && !matchDetailsResponse->awardedPrizes.empty();
  // Exactly one of the two buttons shows; missing match details count as no prizes.
  ClaimButton->SetActive(hasPrizes);
  GotItButton->SetActive(!hasPrizes);
  GameOnManager::resultsInProcess = false;
}

void PopupTournamentCompletedView::OnLeaderboardInfoUpdated(const GameOn::GetMatchLeaderboardResponse* info) {
  // The badge comes before the checks, since it can also show a missing board, as score 0 without
  // a rank.
  badge->Show(info);
  auto& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  // The tournament stays noted in the profile until a board with the player's own entry arrives,
  // so an empty answer doesn't use up his results.
  if (!info || !info->currentPlayer || !profile || profile->Tournament.lastTournament.empty()) return;
  profile->Tournament.lastTournament.clear();  // he has seen it
  backend.SetUserData("Tournament", JsonText(profile->Tournament), true);
}

// What he has won is told by the inventory from before the claim.
void PopupTournamentCompletedView::OnBtnClaimClick() {
  std::vector<std::string> ids;
  std::vector<CrateOptionItem> won;
  Close();
  // Also stops a press after an answered claim, because both outcomes reset the response.
  if (!matchDetailsResponse) return;
  for (const auto& prize : matchDetailsResponse->awardedPrizes) {
    // The id is collected even if no container matches, so such a prize is still claimed.
    ids.push_back(prize.awardedPrizeId);
    if (const auto container = ContainerOf(prize.prizeTitle)) AddContents(won, *container);
  }
  // The list has to be complete before the request goes out: afterwards the new items could count
  // as owned and turn into 1500 Golds each.
  const auto claimed = [this, won] { OnClaimPrizesSuccess(won); };
  PlayFabManager::Instance()->PlayFabStore().ClaimPrizes(ids, IfAlive(this, claimed),
                                                         IfAlive(this, [this] { OnClaimPrizesFail(); }));
}

void PopupTournamentCompletedView::OnClaimPrizesSuccess(const std::vector<CrateOptionItem>&) {
  Log::Write("OnClaimPrizesSuccess");
  matchDetailsResponse.reset();
  PlayFabManager::Instance()->PlayFabStore().GetCombinedInfo();  // so that a new skin can be worn at once
  ShowPopup<PopupYourRewardView>();
}

void PopupTournamentCompletedView::OnClaimPrizesFail() {
  Log::Write("OnClaimPrizesFail");
  // A failed claim drops the details too, so this popup can't repeat it until they are set again.
  matchDetailsResponse.reset();
  Device::ShowMessage({}, Localization::GetValue("alert_claim_prizes_fail_title", {}));
}

// --- the prizes ---

void PopupTournamentRewardsView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  const auto tournament = GameOnManager::CurrentTournamentInfo;
  // Without a tournament the tiles stay as they were.
  if (!tournament) return;
  std::vector<TournamentRewardData> prizes;
  for (const auto& bundle : tournament->prizeBundles) {
    if (const auto container = ContainerOf(bundle.title)) prizes.push_back(RewardOf(bundle, *container));
  }
  rewards.Fit(prizes, [](auto& tile, const auto& prize) { tile.FillItem(prize); });
}
