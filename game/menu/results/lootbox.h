// One of the boxes that players may open after a match. When it is opened, it shows its reward and claims it.
#pragma once

#include "game/menu/results/award_boxes.h"

class OpeningCrate;
class PreviewIcon;
class RarityView;
class ScrollBar;

class LootboxView : public UIView {
 public:
  Ref<SceneObject> BoxOpened, BoxClosed;
  Ref<SceneObject> BoxLocked, BoxUnlocked;  // states of the closed box
  Ref<SceneObject> openedBefore;            // shown for boxes opened earlier, whose content isn't known
  Ref<OpeningCrate> crate;  // its animation plays in the opened box before the reward is shown
  Ref<SceneObject> RewardCurrency_01, RewardCurrency_02;       // Credits and Golds
  Ref<Text> RewardCurrency_01_Value, RewardCurrency_02_Value;  // their amounts
  Ref<SceneObject> RewardItem;                                 // armour kits, weapon kits and parts
  Ref<Text> RewardItemCount;
  Ref<PreviewIcon> RewardItemIcon;
  Ref<SceneObject> RewardItemGrenadesAndMedikits;
  Ref<Text> RewardItemGrenadesAndMedikitsCount;
  Ref<PreviewIcon> RewardItemGrenadesAndMedikitsIcon;
  Ref<SceneObject> RewardBlueprint;
  Ref<Text> RewardBlueprintCount;
  Ref<PreviewIcon> RewardBlueprintIcon;
  Ref<RarityView> RewardBlueprintRarity;
  Ref<Text> RewardBlueprintCurValue, RewardBlueprintMaxValue;  // may be null, like the bar
  Ref<ScrollBar> RewardBlueprintProgress;

  // A reward with an amount of 0 is shown faded, because it wasn't granted.
  void UpdateView(const AwardBox::AwardItem& awardItem, const std::string& previewIcon, bool weapon);
  void HideAll();  // hides all rewards

 private:
  void ShowBlueprints(const AwardBox::AwardItem& awardItem, const std::string& previewIcon, bool weapon);
};

class LootboxController : public UIController<LootboxView> {
 public:
  void Init(int id, MatchResultsRewardsController& rewardsController);
  bool Closed() const { return closed; }
  int UnseenGolds() const;     // the Golds in the box while it is still opening
  void SetClosed(bool value);  // also locks an open box
  void SetLocked(bool value);
  void ShowOpenedBefore();  // shows that the box was opened before the page was created

  void OnUnlockMorePressed();
  void OnLootboxClick();
  void Reward();  // draws, shows and claims the reward

 private:
  AwardBox::AwardItem Draw();
  void Show(const AwardBox::AwardItem& item);
  void Claim(const AwardBox::AwardItem& item);
  void Refuse(AwardBox::AwardItem item);

  Ref<MatchResultsRewardsController> rewardsController;
  bool closed = true, locked = false;
  int currentId = 0;  // the box's number, and its row in the table of awards
  int golds = 0;      // the Golds in the box
};
