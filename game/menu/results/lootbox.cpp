/*
 * Opens a box, draws its reward, displays it and claims it from the backend. A click first marks
 * the box as opened and lowers the page's number of available boxes, then the reward is drawn. It
 * is displayed before the backend answers; if the claim is refused, the blueprints are subtracted
 * again and the same reward is displayed with an amount of 0. Init() must run before any click,
 * because the box reads and changes the counters of the page it belongs to.
 */
#include "game/menu/results/lootbox.h"

#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/playfab_manager.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/opening_crate.h"
#include "game/widgets/write_text.h"

using AwardType = AwardBox::AwardType;

// --- the reward ---

void LootboxView::HideAll() {
  for (const auto& reward :
       {RewardCurrency_01, RewardCurrency_02, RewardItem, RewardItemGrenadesAndMedikits, RewardBlueprint})
    ::Show(reward, false);
}

void LootboxView::UpdateView(const AwardBox::AwardItem& awardItem, const std::string& previewIcon,
                             bool weapon) {
  constexpr float kNotGranted = 0.35f;
  With<CanvasGroup>(*BoxOpened).opacity = awardItem.Amount > 0 ? 1 : kNotGranted;
  // A refused reward is drawn a second time, and each call may show a different kind, so
  // everything is hidden first.
  HideAll();
  const auto show = [&](const Ref<SceneObject>& reward, const Ref<Text>& amount) {
    ::Show(reward, true);
    WriteText(amount, awardItem.Amount);
  };
  const auto showItem = [&](const std::string& picture) {
    show(RewardItem, RewardItemCount);
    RewardItemIcon->UpdateView(picture, false);
  };
  const auto showConsumable = [&](const std::string& picture) {
    show(RewardItemGrenadesAndMedikits, RewardItemGrenadesAndMedikitsCount);
    RewardItemGrenadesAndMedikitsIcon->UpdateView(picture, false);
  };
  // Each case returns, so the warning below is reached just by types without a case. The box then
  // stays empty.
  switch (awardItem.Type) {
    case AwardType::ArmorKit:
      return showItem("image_armor_kit");
    case AwardType::WeaponKit:
      return showItem("image_weapon_kit");
    case AwardType::Parts:
      return showItem("image_parts");
    case AwardType::Credits:
      return show(RewardCurrency_01, RewardCurrency_01_Value);
    case AwardType::Golds:
      return show(RewardCurrency_02, RewardCurrency_02_Value);
    case AwardType::Grenade:
      return showConsumable("image_grenade");
    case AwardType::MedKit:
      return showConsumable("image_medikit");
    case AwardType::Blueprint:
      show(RewardBlueprint, RewardBlueprintCount);
      return ShowBlueprints(awardItem, previewIcon, weapon);
  }
  Log::Warning("LootboxView.UpdateView() undefined type Unknow");
}

void LootboxView::ShowBlueprints(const AwardBox::AwardItem& awardItem, const std::string& previewIcon,
                                 bool weapon) {
  if (!previewIcon.empty()) RewardBlueprintIcon->UpdateView(previewIcon, weapon);
  // Reward() has checked that BlueprintsData isn't null.
  const auto& target = *awardItem.BlueprintsData;
  // Reward() displays the item before Claim() counts it, so the amount is added here: 12 owned and
  // 5 drawn give 17. After a refusal, the amount is 0.
  const int owned = target.Owned + awardItem.Amount;
  WriteText(RewardBlueprintCurValue, owned);
  WriteText(RewardBlueprintMaxValue, target.Max);
  if (RewardBlueprintProgress)
    RewardBlueprintProgress->SetSize(static_cast<float>(owned) / static_cast<float>(target.Max));
  RewardBlueprintRarity->UpdateView(target.rariry);
  if (crate) crate->rarity = target.rariry;
}

// --- the box ---

void LootboxController::Init(int id, MatchResultsRewardsController& controller) {
  currentId = id;
  rewardsController = &controller;
  // Closed comes first, because SetLocked() updates the pictures of the lock on closed boxes only.
  SetClosed(true);
  SetLocked(false);
}

void LootboxController::SetClosed(bool value) {
  closed = value;
  ::Show(View().BoxClosed, closed);
  ::Show(View().BoxOpened, !closed);
  // Disables the button, so an opened box can't be clicked again.
  if (!closed) SetLocked(true);
}

int LootboxController::UnseenGolds() const {
  const auto& crate = View().crate;
  return crate && !crate->IsOpen() ? golds : 0;
}

void LootboxController::SetLocked(bool value) {
  locked = value;
  Get<Button>()->SetEnabled(!locked);
  if (!closed) return;
  ::Show(View().BoxUnlocked, !locked);
  ::Show(View().BoxLocked, locked);
}

void LootboxController::ShowOpenedBefore() {
  // SetClosed() shows BoxOpened, so that object has to be hidden afterwards.
  SetClosed(false);
  ::Show(View().BoxOpened, false);
  ::Show(View().openedBefore, true);
}

void LootboxController::OnUnlockMorePressed() {
  // Opened boxes are locked too and must stay so, hence the check of closed.
  if (locked && closed) SetLocked(false);
}

// Counts the box as opened before drawing the reward: if that fails, the player must still be able to leave
// the page.
void LootboxController::OnLootboxClick() {
  auto& page = *rewardsController;
  if (!closed || page.AvailableBoxes() < 1) return;
  SetClosed(false);
  // Lowered before the page is told, since the screen decides by this number whether the player
  // may leave.
  page.SetAvailableBoxes(page.AvailableBoxes() - 1);
  AnalyticsManager::Instance()->TrackOpenBox(++page.CountOpenBoxes);
  page.OnAwardBoxOpened();
  Reward();
}

void LootboxController::Reward() {
  const AwardBox::AwardItem item = Draw();
  if (item.Type == AwardBox::Unknow) {
    View().HideAll();
    return Log::Warning("LootboxController.Reward() undefined type Unknow");
  }
  if (item.Type == AwardType::Blueprint && !item.BlueprintsData) {
    View().HideAll();
    return Log::Warning("LootboxController.Reward() BlueprintsData is null");
  }
  // Shown before claiming, so that a refusal always has the last word on what is displayed.
  Show(item);
  Claim(item);
}

// The first box after a player's first match contains all blueprints for a weapon. All others contain an
// award from the table, plus a bonus for the player's league.
AwardBox::AwardItem LootboxController::Draw() {
  auto& backend = *PlayFabManager::Instance();
  const AwardBox box(currentId, *rewardsController);
  if (backend.GetStatistics("NumOfBattles") == 1 && !rewardsController->TrainingBattleBlueprints()) {
    // Set even if there turns out to be no training item, so the next box doesn't try again.
    rewardsController->SetTrainingBattleBlueprints(true);
    if (box.TrainingItem().BlueprintsData) return box.TrainingItem();
  }
  AwardBox::AwardItem item = box.CurrentItem();
  const auto league = backend.TryGetLeague(-1);
  // Changes the local copy, not the table's item. An award of 50 with a MatchBonus of 5 becomes
  // 55, while numbers of blueprints stay as drawn.
  if (item.Type != AwardType::Blueprint && league) item.Amount += league->MatchBonus;
  return item;
}

void LootboxController::Show(const AwardBox::AwardItem& item) {
  const auto& target = item.BlueprintsData;
  golds = item.Type == AwardType::Golds ? item.Amount : 0;
  View().UpdateView(item, target ? target->PreviewIcon : "", target && target->GunID >= 0);
}

void LootboxController::Claim(const AwardBox::AwardItem& item) {
  auto& backend = *PlayFabManager::Instance();
  const auto& target = item.BlueprintsData;
  if (target) rewardsController->CountBlueprints(*target, item.Amount);
  // Captures the item by value, because the answer may arrive after Claim() has returned. The
  // blueprints were counted in advance, so a refusal adds the negative amount.
  const auto answered = [this, item](bool granted) {
    if (granted) return;
    if (item.BlueprintsData) rewardsController->CountBlueprints(*item.BlueprintsData, -item.Amount);
    Refuse(item);
  };
  backend.PlayFabStore().GetReward(currentId, EncodeReward({item.Type, item.Amount}),
                                   target ? target->ArmorID : "", target ? target->GunID : -1, true,
                                   IfAlive(this, answered));
}

void LootboxController::Refuse(AwardBox::AwardItem item) {
  // Show() then fades the opened box and sets golds to 0, so UnseenGolds() no longer reports them.
  item.Amount = 0;
  Show(item);
}
