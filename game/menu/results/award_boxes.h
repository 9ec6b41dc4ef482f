// The page with the boxes that players may open after a match. It shows nine boxes. To open more of them,
// players can watch a video or pay Golds.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"
#include "services/backend/records/item_settings.h"
#include "services/backend/records/match_rewards.h"

class Button;
class LocalizationTextUI;
class LootboxController;
class MatchResultsRewardsController;
class Template;
class Text;
class WidgetAnimator;
struct MatchResultsInfo;

// The content of one box, drawn when it is opened.
class AwardBox {
 public:
  using AwardType = RewardKind;
  static constexpr AwardType Unknow{};  // an invalid type

  struct AwardPriority {
    int Value = 0;
    int ItemId = 0;  // index in the table's row
  };
  struct AwardItem {
    struct AwardItemBlueprintsData {  // a gun or armour part that the player can still assemble
      int GunID = -1;
      std::string ArmorID = {}, PreviewIcon = {};
      int rariry = 0;
      int Owned = 0, Max = 0;  // number of blueprints: owned, and needed
    };
    AwardPriority Priority = {};
    int Frequency = 0;  // possible in every nth match; 0: never
    AwardType Type = Unknow;
    int Amount = 0;
    std::optional<AwardItemBlueprintsData> BlueprintsData = {};
  };

  AwardBox(int id, MatchResultsRewardsController& rewardsController);
  const AwardItem& CurrentItem() const { return items[currentItemId]; }
  const AwardItem& TrainingItem() const { return items.back(); }  // the content for the player's first match

 private:
  void FillBox();
  void FillItems();
  void FillItem(int itemId, AwardItem item);
  void FillBlueprintItem(AwardItem& item) const;

  std::array<AwardItem, 5> items;  // the four from the table, and the one for the first match
  int BoxId = 0;                   // the box's number, and its row in the table
  Ref<MatchResultsRewardsController> rewardsController;
  int currentItemId = 0;
};

class MatchResultsRewardsView : public UIView {
 public:
  Event<> OnBtnOneForFreeClickEvent, OnBtnUnlockAllClickEvent;
  // Show how many boxes the video and the purchase add.
  Ref<LocalizationTextUI> AdButtonHint, PremiumButtonHint;
  Ref<Button> BtnOneForFree, BtnUnlockAll;  // the buttons for a video and for Golds
  Ref<Text> UnlockAllPrice, AvailableBoxesHint;
  Ref<SceneObject> LootboxContainer1, LootboxContainer2, LootboxContainer3;  // the rows of boxes
  Ref<WidgetAnimator> UnlockAnimator;
  Ref<Text> GoldsValue;

  void OnBtnOneForFreeClick() { OnBtnOneForFreeClickEvent.Raise(); }
  void OnBtnUnlockAllClick() { OnBtnUnlockAllClickEvent.Raise(); }
};

class MatchResultsRewardsController : public UIController<MatchResultsRewardsView> {
 public:
  // {0}: the number of boxes; empty: shows only the number.
  std::string availableBoxesHintFormat = "YOU HAVE {0} AVAILABLE UNLOCKS";
  std::shared_ptr<Template> lootboxPrefab;
  int maxBoxes = 9;
  int availableBoxesAfterAd = kBoxesForVideo;
  // Shown on the purchase's button; the service decides how many it really adds.
  int availableBoxesAfterUnlock = 0;
  int boxCost = 0;  // price in Golds for all additional boxes

  Event<> OnUnlockMorePressed;    // more boxes may be opened, so unlock them
  Event<> OnAwardBoxOpenedEvent;  // a box was opened; after the last one, the player may leave
  Event<> OnShowGreenQuitButton;  // there is nothing left to do on this page

  // Ids of items for which one award already contains all missing blueprints. The other boxes don't contain
  // any for them.
  std::vector<std::string> LockedItems;
  int CountOpenBoxes = 0;

  // Call one of these before showing the page: the first one after a match, the second one in the menu, if
  // the player still has rewards.
  void UpdateView(const std::shared_ptr<MatchResultsInfo>& results);
  void UpdateView(const OwedRewards& owed);
  int AvailableBoxes() const { return availableBoxes; }  // how many may still be opened
  void SetAvailableBoxes(int value);                     // once all nine boxes are open, also adds new ones
  // Whether the blueprints for the player's first match have already been given.
  bool TrainingBattleBlueprints() const { return trainingBattleBlueprints; }
  void SetTrainingBattleBlueprints(bool value) { trainingBattleBlueprints = value; }
  int ClosedBoxesNumber() const;

  // The player's blueprints for a gun or armour part. Includes those from this page's boxes, because the
  // account only contains them after it has been reloaded.
  using BlueprintsTarget = AwardBox::AwardItem::AwardItemBlueprintsData;
  int BlueprintsOf(const BlueprintsTarget& target) const;
  // Adds claimed blueprints, or removes refused ones if `amount` is negative.
  void CountBlueprints(const BlueprintsTarget& target, int amount);

  void OnAwardBoxOpened() { OnAwardBoxOpenedEvent.Raise(); }
  void OnFadeOut() { Owner().SetActive(false); }  // called when the page has slid out

 protected:
  void _OnEnable() override;

 private:
  void FillBoxes(const std::vector<int>& opened);
  void BringNewBoxes();
  void UpdateHint();
  void UnlockMore(int count);
  void ShowOffers();
  Routine ShowUnlockMoreButton();
  void OnVirtualCurrencyChanged(const std::string& currency);
  void ShowGolds();
  void OnBtnOneForFreeClick();
  void OnRewardedVideoFinished();
  void OnRewardedVideoIsNotReady();
  void OnBtnUnlockAllClick();
  void OnBoxesUnlocked(int numBoxes);

  std::vector<Ref<LootboxController>> boxes;
  // Counted by this page, for each gun and armour part.
  std::map<std::pair<int, std::string>, int> blueprints;
  int availableBoxes = 0, shownGolds = 0;
  bool showUnlockMoreButton = false;  // whether to offer more boxes for Golds after the video
  bool trainingBattleBlueprints = false;
};
