// The page of boxes after a match: nine stand there, and some may be opened. A video and Golds allow more.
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

// What is in one box, drawn when it is opened.
class AwardBox {
 public:
  using AwardType = RewardKind;
  static constexpr AwardType Unknow{};  // nothing that could be granted

  struct AwardPriority {
    int Value = 0;
    int ItemId = 0;  // the slot's number
  };
  struct AwardItem {
    struct AwardItemBlueprintsData {  // a gun or a piece of armour that the player can still assemble
      int GunID = -1;
      std::string ArmorID = {}, PreviewIcon = {};
      int rariry = 0;
      int Owned = 0, Max = 0;  // blueprints that he has, and that it needs
    };
    AwardPriority Priority = {};
    int Frequency = 0;  // counts in matches whose number is a multiple of it
    AwardType Type = Unknow;
    int Amount = 0;
    std::optional<AwardItemBlueprintsData> BlueprintsData = {};
  };

  AwardBox(int id, MatchResultsRewardsController& rewardsController);
  const AwardItem& CurrentItem() const { return items[currentItemId]; }
  const AwardItem& TrainingItem() const { return items.back(); }  // for the player's first match

 private:
  void FillBox();
  void FillItems();
  void FillItem(int itemId, AwardItem item);
  void FillBlueprintItem(AwardItem& item) const;

  std::array<AwardItem, 5> items;  // the table's four, and the one for the first match
  int BoxId = 0;                   // the table's row
  Ref<MatchResultsRewardsController> rewardsController;
  int currentItemId = 0;
};

class MatchResultsRewardsView : public UIView {
 public:
  Event<> OnBtnOneForFreeClickEvent, OnBtnUnlockAllClickEvent;
  Ref<LocalizationTextUI> AdButtonHint, PremiumButtonHint;  // with the number of boxes that each adds
  Ref<Button> BtnOneForFree, BtnUnlockAll;                  // for a video, for Golds
  Ref<Text> UnlockAllPrice, AvailableBoxesHint;
  Ref<SceneObject> LootboxContainer1, LootboxContainer2, LootboxContainer3;  // the rows
  Ref<WidgetAnimator> UnlockAnimator;
  Ref<Text> GoldsValue;

  void OnBtnOneForFreeClick() { OnBtnOneForFreeClickEvent.Raise(); }
  void OnBtnUnlockAllClick() { OnBtnUnlockAllClickEvent.Raise(); }
};

class MatchResultsRewardsController : public UIController<MatchResultsRewardsView> {
 public:
  std::string availableBoxesHintFormat = "YOU HAVE {0} AVAILABLE UNLOCKS";  // empty: the bare number
  std::shared_ptr<Template> lootboxPrefab;
  int maxBoxes = 9;
  int availableBoxesAfterAd = kBoxesForVideo;
  int availableBoxesAfterUnlock = 0;  // as the purchase's button says; the service tells how many it grants
  int boxCost = 0;                    // Golds, for all of them

  Event<> OnUnlockMorePressed;    // more boxes may be opened: locked ones unlock
  Event<> OnAwardBoxOpenedEvent;  // the player may want to go home now
  Event<> OnShowGreenQuitButton;  // nothing is left to do here

  std::vector<std::string> LockedItems;  // whose blueprints this page has completed
  int CountOpenBoxes = 0;

  // Before the page is shown: after a match, or in the menu with what the player has left.
  void UpdateView(const std::shared_ptr<MatchResultsInfo>& results);
  void UpdateView(const OwedRewards& owed);
  int AvailableBoxes() const { return availableBoxes; }                       // that may still be opened
  void SetAvailableBoxes(int value);                                          // new boxes follow the ninth
  bool TrainingBattleBlueprints() const { return trainingBattleBlueprints; }  // given already
  void SetTrainingBattleBlueprints(bool value) { trainingBattleBlueprints = value; }
  int ClosedBoxesNumber() const;

  // The player's blueprints of a gun or a piece of armour, with those of this page's boxes: the profile tells
  // of them when it has been loaded anew.
  using BlueprintsTarget = AwardBox::AwardItem::AwardItemBlueprintsData;
  int BlueprintsOf(const BlueprintsTarget& target) const;
  void CountBlueprints(const BlueprintsTarget& target, int amount);  // claimed; below 0: refused

  void OnAwardBoxOpened() { OnAwardBoxOpenedEvent.Raise(); }
  void OnFadeOut() { Owner().SetActive(false); }  // the page has slid out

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
  std::map<std::pair<int, std::string>, int> blueprints;  // by gun and armour, as this page has counted them
  int availableBoxes = 0, shownGolds = 0;
  bool showUnlockMoreButton = false;  // after the video, for Golds
  bool trainingBattleBlueprints = false;
};
