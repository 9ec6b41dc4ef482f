// One box of the page after a match. Opened, it shows what was in it and claims it.
#pragma once

#include "game/match_ui/award_boxes.h"

class OpeningCrate;
class PreviewIcon;
class RarityView;
class ScrollBar;

class LootboxView : public UIView {
 public:
  Ref<SceneObject> BoxOpened, BoxClosed;
  Ref<SceneObject> BoxLocked, BoxUnlocked;                     // looks of the closed one
  Ref<SceneObject> openedBefore;                               // nobody knows what was in it
  Ref<OpeningCrate> crate;                                     // in the opened one, before its reward
  Ref<SceneObject> RewardCurrency_01, RewardCurrency_02;       // Credits, Golds
  Ref<Text> RewardCurrency_01_Value, RewardCurrency_02_Value;  // their amounts
  Ref<SceneObject> RewardItem;                                 // kits and parts
  Ref<Text> RewardItemCount;
  Ref<PreviewIcon> RewardItemIcon;
  Ref<SceneObject> RewardItemGrenadesAndMedikits;
  Ref<Text> RewardItemGrenadesAndMedikitsCount;
  Ref<PreviewIcon> RewardItemGrenadesAndMedikitsIcon;
  Ref<SceneObject> RewardBlueprint;
  Ref<Text> RewardBlueprintCount;
  Ref<PreviewIcon> RewardBlueprintIcon;
  Ref<RarityView> RewardBlueprintRarity;
  Ref<Text> RewardBlueprintCurValue, RewardBlueprintMaxValue;  // may be absent, as the bar
  Ref<ScrollBar> RewardBlueprintProgress;

  // An amount of 0 is shown faded: it wasn't granted.
  void UpdateView(const AwardBox::AwardItem& awardItem, const std::string& previewIcon, bool weapon);
  void HideAll();  // the rewards

 private:
  void ShowBlueprints(const AwardBox::AwardItem& awardItem, const std::string& previewIcon, bool weapon);
};

class LootboxController : public UIController<LootboxView> {
 public:
  void Init(int id, MatchResultsRewardsController& rewardsController);
  bool Closed() const { return closed; }
  int UnseenGolds() const;     // that were in it, while it opens
  void SetClosed(bool value);  // an open box is locked, too
  void SetLocked(bool value);
  void ShowOpenedBefore();  // when the player had another page before him

  void OnUnlockMorePressed();
  void OnLootboxClick();
  void Reward();  // draws, shows and claims it

 private:
  AwardBox::AwardItem Draw();
  void Show(const AwardBox::AwardItem& item);
  void Claim(const AwardBox::AwardItem& item);
  void Refuse(AwardBox::AwardItem item);

  Ref<MatchResultsRewardsController> rewardsController;
  bool closed = true, locked = false;
  int currentId = 0;  // also the row of the table of rewards
  int golds = 0;      // in it
};
