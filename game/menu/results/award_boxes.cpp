/*
 * Runs the page where players open award boxes, and keeps count of how many they may still open.
 * UpdateView fills the page with boxes and decides which offer to show. A watched video and a
 * purchase both end in UnlockMore, which raises the count and tells the boxes through
 * OnUnlockMorePressed. When all boxes are open but unlocks remain, a timer leads to BringNewBoxes,
 * which asks the store for the owed rewards and starts again with UpdateView.
 */
#include "game/menu/results/award_boxes.h"

#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/popup_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/match_results_info.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/results/lootbox.h"
#include "game/widgets/opening_crate.h"
#include "game/widgets/rewarded_video.h"
#include "game/widgets/write_text.h"

namespace {

constexpr int kRowLength = 3;
constexpr float kSecondsToNextOffer = 1;
constexpr float kSecondsToNewBoxes = 3.5f;  // lets the player see what was in the last box

}

// --- the boxes ---

void MatchResultsRewardsController::UpdateView(const std::shared_ptr<MatchResultsInfo>& results) {
  UpdateView({.boxes = BoxesToOpen(results->RewardsLogicId), .video = true, .golds = true});
}

void MatchResultsRewardsController::UpdateView(const OwedRewards& owed) {
  FillBoxes(owed.opened);
  availableBoxes = owed.boxes;
  trainingBattleBlueprints = owed.hasBlueprints;
  View().BtnOneForFree->interactable = owed.video;
  // The offer for Golds has to wait until the video is used up, even if the player could pay now.
  showUnlockMoreButton = !owed.video && owed.golds && BalanceOf(CurrencyType::Gold) >= boxCost;
  View().AdButtonHint->SetParameters(availableBoxesAfterAd);
  View().PremiumButtonHint->SetParameters(availableBoxesAfterUnlock);
  UpdateHint();
  ShowOffers();
}

void MatchResultsRewardsController::FillBoxes(const std::vector<int>& opened) {
  const std::array rows{View().LootboxContainer1, View().LootboxContainer2, View().LootboxContainer3};
  // The list is emptied before the old boxes are destroyed, so nothing that runs meanwhile can
  // reach them through it.
  for (const auto& box : std::exchange(boxes, {})) DestroyNow(&box->Owner());
  OnUnlockMorePressed.Clear();
  if (!lootboxPrefab) return;
  for (int id = 0; id < maxBoxes; ++id) {
    // Ids 0 to 2 go into the first row, 3 to 5 into the second. If maxBoxes is raised above nine,
    // the surplus lands in the last row: id 10 gives 10 / 3 = 3, which is limited to index 2.
    const auto& row = rows[std::min<std::size_t>(id / kRowLength, rows.size() - 1)];
    auto& box = *Instantiate(*lootboxPrefab, row.Get()).Get<LootboxController>();
    OnUnlockMorePressed.Add(&box, &LootboxController::OnUnlockMorePressed);
    box.Init(id, *this);
    if (const auto& crate = box.View().crate)
      crate->OnOpened.Add(this, &MatchResultsRewardsController::ShowGolds);
    if (std::ranges::count(opened, id)) box.ShowOpenedBefore();
    boxes.emplace_back(&box);
  }
}

int MatchResultsRewardsController::ClosedBoxesNumber() const {
  return static_cast<int>(std::ranges::count_if(boxes, [](const auto& box) { return box->Closed(); }));
}

// Negative values count as 0. While unlocks remain, the boxes stay as they are, and new ones are
// requested once none is closed. At 0, the closed boxes are locked.
void MatchResultsRewardsController::SetAvailableBoxes(int value) {
  availableBoxes = std::max(value, 0);
  UpdateHint();
  if (availableBoxes > 0) {
    if (ClosedBoxesNumber() == 0)
      StartTimer("new boxes", kSecondsToNewBoxes, 0, &MatchResultsRewardsController::BringNewBoxes);
    return;
  }
  for (const auto& box : boxes) {
    if (box->Closed()) box->SetLocked(true);
  }
  const auto& view = View();
  // A visible offer means that the player can still get more boxes, so the signal to quit is
  // raised only when both buttons are gone.
  if (view.BtnUnlockAll->Owner().ActiveSelf() || view.BtnOneForFree->Owner().ActiveSelf()) {
    view.UnlockAnimator->SetTrigger("Unavailable");
  } else {
    OnShowGreenQuitButton.Raise();
  }
}

// Replaces the nine boxes if the player may open more.
void MatchResultsRewardsController::BringNewBoxes() {
  const auto answered = [this](const OwedRewards& owed) {
    // The answer arrives later, so the boxes are checked again: a set that still has closed boxes
    // must not be replaced.
    if (owed.boxes > 0 && ClosedBoxesNumber() == 0) UpdateView(owed);
  };
  Own::Store().GetOwedRewards(IfAlive(this, answered));
}

void MatchResultsRewardsController::UpdateHint() {
  WriteText(View().AvailableBoxesHint, availableBoxesHintFormat.empty()
                                           ? ToText(availableBoxes)
                                           : Format(availableBoxesHintFormat, availableBoxes));
}

// Takes the larger of the two numbers, not their sum, because this page stores totals. If the
// account has 10 and a box adds 5, the page stores 15. Once the account is reloaded and also says
// 15, the result is still 15. A negative GunID means that the target is an armour part.
int MatchResultsRewardsController::BlueprintsOf(const BlueprintsTarget& target) const {
  const auto profile = Own::Profile();
  if (!profile) return 0;
  std::shared_ptr<BaseItemState> state = profile->WeaponOf(target.GunID);
  if (target.GunID < 0) state = profile->Items.Get(target.ArmorID);
  const auto counted = blueprints.find({target.GunID, target.ArmorID});
  return std::max(state ? state->Blueprints : 0, counted == blueprints.end() ? 0 : counted->second);
}

void MatchResultsRewardsController::CountBlueprints(const BlueprintsTarget& target, int amount) {
  blueprints[{target.GunID, target.ArmorID}] = BlueprintsOf(target) + amount;
}

// --- the page ---

void MatchResultsRewardsController::_OnEnable() {
  auto& view = View();
  view.OnBtnOneForFreeClickEvent.Hear(this, &MatchResultsRewardsController::OnBtnOneForFreeClick);
  view.OnBtnUnlockAllClickEvent.Hear(this, &MatchResultsRewardsController::OnBtnUnlockAllClick);
  auto& videos = *AdsManager::Instance();
  videos.OnRewardedVideoFinishedEvent.Hear(this, &MatchResultsRewardsController::OnRewardedVideoFinished);
  videos.OnRewardedVideoIsNotReady.Hear(this, &MatchResultsRewardsController::OnRewardedVideoIsNotReady);
  Own::Store().OnVirtualCurrencyChanged.Hear(this, &MatchResultsRewardsController::OnVirtualCurrencyChanged);
  WriteText(view.UnlockAllPrice, boxCost);
  ShowGolds();
  ShowOffers();
}

void MatchResultsRewardsController::OnVirtualCurrencyChanged(const std::string& currency) {
  if (currency == PlayerCurrencyType::Golds) ShowGolds();
}

// Increases the displayed Golds when the player sees the reward, not when the service reports it.
void MatchResultsRewardsController::ShowGolds() {
  const int golds = BalanceOf(CurrencyType::Gold);
  int unseen = 0;
  for (const auto& box : boxes) unseen += box->UnseenGolds();
  // A rise is held back by what the boxes haven't shown yet. With 100 displayed, a balance of 150
  // and 50 unseen, the text stays at 100 and goes to 150 once they are seen. The maximum keeps it
  // from dropping when the unseen Golds exceed the rise. A lower balance, as after a purchase, is
  // displayed at once.
  shownGolds = golds > shownGolds ? std::max(shownGolds, golds - unseen) : golds;
  WriteText(View().GoldsValue, shownGolds);
}

// --- more boxes ---

// Offers one video first. After that, offers boxes for Golds, if the player has enough.
void MatchResultsRewardsController::ShowOffers() {
  // The video button's interactable flag also records whether the video is still on offer.
  View().BtnOneForFree->Owner().SetActive(View().BtnOneForFree->interactable);
  View().BtnUnlockAll->Owner().SetActive(showUnlockMoreButton);
}

void MatchResultsRewardsController::UnlockMore(int count) {
  // The count is updated before the event is raised, so listeners that ask for AvailableBoxes()
  // get the new number.
  SetAvailableBoxes(availableBoxes + count);
  View().UnlockAnimator->SetTrigger("Available");
  OnUnlockMorePressed.Raise();
}

void MatchResultsRewardsController::OnBtnOneForFreeClick() {
  AdsManager::Instance()->ShowRewardedVideo();
}

void MatchResultsRewardsController::OnRewardedVideoFinished() {
  View().BtnOneForFree->interactable = false;
  Own::Store().UnlockBoxesForVideo();
  showUnlockMoreButton = BalanceOf(CurrencyType::Gold) >= boxCost;
  UnlockMore(availableBoxesAfterAd);
  // The video button can't be pressed any more but stays visible until this routine calls
  // ShowOffers, which swaps it for the offer for Golds if the player had enough.
  StartRoutine(ShowUnlockMoreButton());
  AnalyticsManager::Instance()->TrackAdWatch("award boxes");
}

Routine MatchResultsRewardsController::ShowUnlockMoreButton() {
  co_await Seconds(kSecondsToNextOffer);
  ShowOffers();
}

void MatchResultsRewardsController::OnRewardedVideoIsNotReady() {
  TellNoVideo();
}

void MatchResultsRewardsController::OnBtnUnlockAllClick() {
  auto& backend = *PlayFabManager::Instance();
  if (!backend.PlayerSettings()) return;
  if (!CanPay(boxCost, "OnBtnUnlockAllClick()")) return;
  // Blocks a second purchase while the first is under way. OnBoxesUnlocked enables the button
  // again on success and on refusal.
  View().BtnUnlockAll->interactable = false;
  backend.PlayFabStore().UnlockAwardBoxes(IfAlive(this, [this](int numBoxes) { OnBoxesUnlocked(numBoxes); }),
                                          Refused(IfAlive(this, [this] { OnBoxesUnlocked(0); })));
}

void MatchResultsRewardsController::OnBoxesUnlocked(int numBoxes) {
  View().BtnUnlockAll->interactable = true;
  // A refusal arrives here as 0 and leaves the offer in place, so the player can try again.
  if (numBoxes < 1) return;
  showUnlockMoreButton = false;
  ShowOffers();
  // Adds the number from the answer, which may differ from the availableBoxesAfterUnlock shown on
  // the button.
  UnlockMore(numBoxes);
  AnalyticsManager::Instance()->TrackPurchase("Award Boxes for Gold");
  AnalyticsManager::Instance()->TrackGetRewardForGold();
}
