// What players receive after a match: the boxes that they open, and the rewards of the other modes. The
// service decides whether to grant them.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/playfab_manager.h"
#include "game/framework/platform/ads_manager.h"
#include "game/match/match_results_info.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/results/match_results.h"
#include "game/menu/results/reward_strips.h"
#include "services/backend/client.h"
#include "tests/app/silent_service.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using Type = AwardBox::AwardType;

// Runs the pages after a match against a service that is started for the test. The helpers find
// the controllers anew at each call, so they need a scene that Open has loaded.
class BoxesTest : public WorldTest {
 protected:
  BoxesTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
  }
  // Loads a results scene and presses the button for the next page as often as asked. The scene is
  // ready when its controller exists, for which it waits at most 300 frames. A failed assertion
  // leaves only this function, not the test that called it.
  void Open(const std::string& scene, int page) {
    Scenes::Load(scene);
    for (int i = 0; i < 300 && !Find<MatchResultsController>(); ++i) PlayFrame();
    ASSERT_TRUE(Find<MatchResultsController>());
    Play(1.2f);
    for (; page > 0; --page) {
      Results().OnBtnNextClick();
      Play(0.5f);
    }
  }
  // The boxes are on the third page, so two presses lead there.
  void OpenBoxes() { Open("Results", 2); }

  static MatchResultsController& Results() { return *Find<MatchResultsController>(); }
  static MatchResultsRewardsController& Page() { return *Find<MatchResultsRewardsController>(); }
  // The number is the place in the list of boxes, not the order in which they are opened.
  static LootboxController& Box(int number) { return *FindAll<LootboxController>()[number]; }
  static PlayFabManager& Backend() { return *PlayFabManager::Instance(); }
  static PlayFabStore& Store() { return Backend().PlayFabStore(); }
  static PlayerSettingsData& Profile() { return *Backend().PlayerSettings(); }
  static int Golds() { return Profile().Currency->Get("GD"); }
  // A box whose reward was refused shows its contents half transparent.
  static bool IsFaded(const LootboxController& box) {
    return box.View().BoxOpened->Get<CanvasGroup>()->opacity < 1;
  }
  // The page has two buttons for leaving, and one that is both visible and usable is enough.
  static bool CanQuit() {
    const auto& view = Results().View();
    for (const auto& quit : {view.QuitButton, view.GreenQuitButton}) {
      if (quit->Owner().Active() && quit->interactable) return true;
    }
    return false;
  }
  // Sets the contents of the boxes, in the order they are opened. They are the same after every match.
  static void FillTable(const std::vector<AwardBoxDataItem>& awards) {
    // Each box gets a single option, so its contents don't depend on chance.
    Store().AwardBoxes.clear();
    for (const auto& award : awards) Store().AwardBoxes.push_back({award});
  }
  // Open boxes are left out, because only the lock on a closed box tells that the player can't
  // open it.
  static int LocksOfClosedBoxes() {
    return static_cast<int>(std::ranges::count_if(FindAll<LootboxController>(), [](const auto* box) {
      return box->Closed() && box->View().BoxLocked->ActiveSelf();
    }));
  }
};

TEST_F(BoxesTest, TheResultDecidesHowManyBoxesCanBeOpened) {
  OpenBoxes();
  // The same page is updated for each rule in turn, so no number may be left over from the last
  // one. The nine boxes are shown in any case, and the rule only decides how many can be opened.
  for (const auto& [rule, boxes] : std::map<int, int>{{0, 0}, {1, 4}, {2, 3}, {3, 2}, {4, 0}}) {
    const auto results = std::make_shared<MatchResultsInfo>();
    results->RewardsLogicId = rule;
    Page().UpdateView(results);
    EXPECT_EQ(Page().AvailableBoxes(), boxes) << rule;
    EXPECT_EQ(FindAll<LootboxController>().size(), 9u);
  }
}

TEST_F(BoxesTest, AVideoAndGoldsAddMoreBoxes) {
  OpenBoxes();
  // All nine contain the same credits, so the golds change only through the purchase.
  FillTable(std::vector<AwardBoxDataItem>(9, {1, 1, "Credits", 10}));
  const auto& view = Page().View();
  const auto openAll = [&](int from, int count) {
    for (int i = from; i < from + count; ++i) Tap(Box(i));
  };
  // The match allows four boxes, so one is left after three taps.
  openAll(0, 3);
  Tap(Box(0));  // it is already open
  EXPECT_EQ(Page().AvailableBoxes(), 1);
  EXPECT_FALSE(CanQuit());
  // Box 3 is the last that may be opened, and box 4 stays closed. That leaves 9 - 4 = 5 boxes with
  // a lock.
  openAll(3, 2);  // there are more boxes than the player may open
  EXPECT_EQ(LocksOfClosedBoxes(), 5);
  EXPECT_TRUE(CanQuit());
  EXPECT_FALSE(view.BtnUnlockAll->Owner().Active());

  AdsManager::Instance()->Initialize();
  PlayFrame();
  Tap(view.BtnOneForFree);
  // The time is long enough for the video to end, which allows two more boxes. While some can be
  // opened, the closed ones show no lock.
  Play(7);
  EXPECT_EQ(LocksOfClosedBoxes(), 0);
  EXPECT_FALSE(view.BtnOneForFree->Owner().Active());
  // The two boxes from the video are used up, and the remaining three are locked again.
  openAll(4, 2);
  EXPECT_EQ(LocksOfClosedBoxes(), 3);
  const int golds = Golds();
  // The price for the three boxes is 15 golds, and the purchase below must take exactly that.
  EXPECT_EQ(view.UnlockAllPrice->text, "15");
  Tap(view.BtnUnlockAll);
  Play(0.5f);
  EXPECT_EQ(Golds(), golds - 15);
  EXPECT_EQ(view.GoldsValue->text, ToText(golds - 15));
  EXPECT_FALSE(view.BtnUnlockAll->Owner().Active());
  EXPECT_EQ(view.AvailableBoxesHint->text, "3");
  openAll(6, 3);
  // 4 boxes from the match, 2 from the video and 3 for golds make up all nine.
  EXPECT_EQ(Page().ClosedBoxesNumber(), 0);
  EXPECT_TRUE(Results().View().GreenQuitButton->Owner().Active());
  EXPECT_TRUE(CanQuit());
}

TEST_F(BoxesTest, PlayersCanLeaveOnceAllShownBoxesAreOpen) {
  OpenBoxes();
  // The video adds two to these 8, which is one more than the nine boxes on the page. The one that
  // is left over can't be opened, and it must not keep the player here.
  Page().SetAvailableBoxes(8);
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  EXPECT_EQ(Page().AvailableBoxes(), 10);
  for (int i = 0; i < 9; ++i) Tap(Box(i));
  EXPECT_TRUE(CanQuit());
}

TEST_F(BoxesTest, MoreBoxesAreOnlyOfferedToPlayersWithGolds) {
  OpenBoxes();
  // Brings the balance to 14, one less than the price.
  Store().CommitAndPushCurrency("GD", 14 - Golds());
  Play(0.5f);
  // Stands for a video that was watched to the end, after which the offer would appear if the
  // player had enough golds.
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  Play(1.2f);
  EXPECT_FALSE(Page().View().BtnUnlockAll->Owner().Active());
}

TEST_F(BoxesTest, LargeNumbersOfGoldsLookTheSameInEachLanguage) {
  OpenBoxes();
  Profile().Currency->Set("GD", 5000);
  // The text is only updated by this event, not by the change of the balance itself.
  Store().OnVirtualCurrencyChanged.Raise("GD");
  EXPECT_EQ(Page().View().GoldsValue->text, "5000");  // not "5,000", which means five in German and Russian
}

TEST_F(BoxesTest, APurchaseThatFailsCanBeTriedAgain) {
  OpenBoxes();
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  Play(1.2f);
  // From here on, requests fail because this client doesn't reach the service.
  BackendClient::SetShared(std::make_unique<BackendClient>("http://127.0.0.1:9"));
  const auto& button = Page().View().BtnUnlockAll;
  Page().View().OnBtnUnlockAllClick();
  // The button is locked while the request is on its way, so that a second press can't buy twice.
  EXPECT_FALSE(button->interactable);
  Play(0.5f);
  EXPECT_TRUE(button->interactable);
  // 4 boxes from the match and 2 from the video: the failed purchase has added none.
  EXPECT_EQ(Page().AvailableBoxes(), 6);
}

// --- the contents of boxes ---

TEST_F(BoxesTest, TheNumberOfMatchesDecidesThePossibleAwards) {
  OpenBoxes();
  Store().AwardBoxes = {
      {{5, 3, "Golds", 1}, {2, 2, "Parts", 2}, {9, 1, "Credits", 3}, {9, 1, "MedKit", 4}},
      {{1, 0, "Golds", 1}, {2, 5, "Parts", 2}},  // the first option has a probability of 0
  };
  struct Case {
    int battles, box;
    Type type;
  };
  // Box 1 has nothing to give after 7 matches, and box 2 has no table at all. Both must end in
  // Unknow instead of an award.
  for (const Case& one : {Case{1, 0, Type::Credits},
                          {2, 0, Type::Credits},
                          {3, 0, Type::Parts},
                          {4, 0, Type::Golds},
                          {7, 0, Type::Parts},
                          {6, 1, Type::Parts},
                          {7, 1, AwardBox::Unknow},
                          {7, 2, AwardBox::Unknow}}) {
    Backend().SetStatistics("NumOfBattles", one.battles);
    // The award is drawn when the object is created, so no box has to be opened on the page.
    EXPECT_EQ(AwardBox(one.box, Page()).CurrentItem().Type, one.type) << one.battles << ", " << one.box;
  }
}

// Everything that is shown was also granted, including the league's bonus.
TEST_F(BoxesTest, BalancesMatchWhatIsShown) {
  OpenBoxes();
  // The awards come in the same order as the balances below, so that box i changes balance i.
  FillTable({{1, 1, "Golds", 9}, {1, 1, "Parts", 5}, {1, 1, "WeaponKit", 1}, {1, 1, "Credits", 30}});
  const auto balances = [] {
    return std::array{Golds(), Profile().Progress.Parts, Profile().Progress.WeaponKits,
                      Profile().Currency->Get("CS")};
  };
  const auto before = balances();
  const std::string counter = Page().View().GoldsValue->text;
  Tap(Box(0));
  Play(1);  // the box opens
  // The service has already granted the golds at this point, while the page still shows the old
  // number.
  EXPECT_GT(Golds(), before[0]);
  EXPECT_EQ(Page().View().GoldsValue->text, counter)
      << "the balance must not change before the box shows its contents";
  for (int i = 1; i < 4; ++i) Tap(Box(i));
  Play(1);
  EXPECT_EQ(Page().View().GoldsValue->text, ToText(Golds()))
      << "the balance must be up to date once the contents are shown, even if other boxes are opening";
  Play(1);
  const auto after = balances();
  const std::array shown{Box(0).View().RewardCurrency_02_Value, Box(1).View().RewardItemCount,
                         Box(2).View().RewardItemCount, Box(3).View().RewardCurrency_01_Value};
  // The table says 9, and the league's bonus makes it 10.
  EXPECT_EQ(shown[0]->text, "10");
  for (int i = 0; i < 4; ++i) {
    EXPECT_TRUE(shown[i]->Owner().Active());
    EXPECT_EQ(shown[i]->text, ToText(after[i] - before[i])) << i;
  }
}

// Players can open the next box before the service has answered about the last one.
TEST_F(BoxesTest, NobodyGetsMoreBlueprintsThanAnItemNeeds) {
  OpenBoxes();
  FillTable(std::vector<AwardBoxDataItem>(4, {1, 1, "Blueprint", 9}));
  Profile().Progress.CurrentLevel = 2;  // few items have blueprints at this level
  // The amounts are grouped by the number of blueprints that an item needs. Only their sum is
  // compared at the end.
  std::map<std::string, int> given;
  for (int i = 0; i < 4; ++i) {
    // The click is called directly and no time passes between the boxes, so each one has to take
    // into account what the earlier ones have promised.
    Box(i).OnLootboxClick();
    const auto& view = Box(i).View();
    // When no item needs more blueprints, a box may contain something else.
    if (!view.RewardBlueprint->ActiveSelf()) continue;
    const int owned = *ToInt(view.RewardBlueprintCurValue->text),
              needed = *ToInt(view.RewardBlueprintMaxValue->text);
    EXPECT_LE(owned, needed);
    given[ToText(needed)] += *ToInt(view.RewardBlueprintCount->text);
  }
  ASSERT_FALSE(given.empty());
  const auto collected = [] {
    int sum = 0;
    for (const auto& gun : Profile().Weapons) sum += gun->Blueprints;
    for (const auto& [id, item] : Profile().Items) sum += item->Blueprints;
    return sum;
  };
  // This is read before Play, while the requests are still unanswered. Later the profile would
  // already contain the new blueprints and the difference would be too small.
  const int before = collected();
  Play(0.5f);
  int sum = 0;
  for (const auto& [needed, count] : given) sum += count;
  EXPECT_EQ(collected() - before, sum);
}

TEST_F(BoxesTest, TheFirstBoxOfTheFirstMatchContainsAWholeWeapon) {
  OpenBoxes();
  Backend().SetStatistics("NumOfBattles", 1);
  // The table promises credits in each box, so a weapon can't come from it.
  FillTable(std::vector<AwardBoxDataItem>(9, {1, 1, "Credits", 10}));
  // Box 5 is opened first, and that counts, not its place on the page.
  Tap(Box(5));
  Tap(Box(6));
  const auto& view = Box(5).View();
  EXPECT_TRUE(view.RewardBlueprint->ActiveSelf());
  // As many blueprints as the item needs make it complete.
  EXPECT_EQ(view.RewardBlueprintCurValue->text, view.RewardBlueprintMaxValue->text);
  EXPECT_TRUE(Box(6).View().RewardCurrency_01->ActiveSelf());
}

// --- errors ---

TEST_F(BoxesTest, ABoxWithAnInvalidTableCountsAsOpened) {
  OpenBoxes();
  // The tables have a probability of 0, an unknown type and no options. The fourth box has no
  // table at all. Each of them still uses up one of the four boxes, or the player could not leave.
  Store().AwardBoxes = {{{1, 0, "Golds", 1}}, {{1, 1, "Luck", 1}}, {}};
  for (int i = 0; i < 4; ++i) Tap(Box(i));
  EXPECT_EQ(Page().AvailableBoxes(), 0);
  EXPECT_TRUE(CanQuit());
}

TEST_F(BoxesTest, RefusedRewardsAreFaded) {
  OpenBoxes();
  FillTable({{1, 1, "Parts", 5}, {1, 1, "Blueprint", 2}, {1, 1, "Parts", 5}, {1, 1, "Credits", 10}});
  Tap(Box(0));
  Play(0.5f);
  EXPECT_FALSE(IsFaded(Box(0)));
  // Opens the box as another device would.
  Store().GetReward(3, EncodeReward({Type::Credits, 1}), "", -1, false, {});
  // The service has granted the fourth reward already, so it refuses this request.
  Tap(Box(3));
  Play(0.5f);
  EXPECT_TRUE(IsFaded(Box(3)));
  // A service that can't be reached must have the same effect as one that refuses.
  BackendClient::SetShared(std::make_unique<BackendClient>("http://127.0.0.1:9"));
  Tap(Box(1));
  Tap(Box(2));
  Play(0.5f);
  EXPECT_TRUE(IsFaded(Box(1)));
  EXPECT_EQ(Box(1).View().RewardBlueprintCount->text, "0");
  EXPECT_TRUE(IsFaded(Box(2)));
  EXPECT_TRUE(CanQuit());
}

// The service accepts requests but doesn't answer.
TEST_F(BoxesTest, PlayersCanLeaveIfTheServiceIsSilent) {
  OpenBoxes();
  // The service goes silent only now, because the page needed its answers to open.
  SilenceBackend();
  ASSERT_TRUE(Backend().IsClientAuthenticated());
  for (int i = 0; i < 4; ++i) Tap(Box(i));
  EXPECT_TRUE(CanQuit());
  Results().OnBtnQuitClick();
  Play(10);
  EXPECT_NE(Scenes::Active().name, "MainScene")
      << "the menu must wait for a slow service, which may still report the match's results";
  // After 15 seconds in all, the menu opens without an answer.
  Play(5);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
}

// --- rewards of the other modes ---

TEST_F(BoxesTest, MatchesAgainstMonstersArePaidByScore) {
  const auto balances = [] { return std::array{Golds(), Profile().Currency->Get("CS")}; };
  Open("ResultsGV", 0);
  Play(1);
  // The rewards are booked before the page that lists them is opened, so the balances are read
  // here.
  const auto after = balances();
  Results().OnBtnNextClick();
  Play(0.5f);
  std::vector<std::string> amounts;
  for (const auto* item : FindAll<MatchRewards::TournamentRewardItemView>())
    amounts.push_back(item->RewardItemCount->text);
  EXPECT_THAT(amounts, testing::ElementsAre("7", "35", "3", "3"));
  // A new player starts with 60 golds and 500 credits, to which the first two amounts are added.
  EXPECT_EQ(after, (std::array{60 + 7, 500 + 35}));
  EXPECT_TRUE(CanQuit());
}

TEST_F(BoxesTest, ATournamentShowsScorePlaceAndRewards) {
  Open("RewardsTournament", 0);
  Play(1);
  const auto& items = Find<MatchResultsTournamentController>()->items;
  ASSERT_EQ(items.size(), 2u);
  // The first item shows the golds, which the balance below confirms.
  EXPECT_EQ(items[0]->RewardItemCount->text + " " + items[1]->RewardItemCount->text, "15 72");
  EXPECT_EQ(Find<MatchResultsTournamentController>()->View().curMatchScoreText->text, "143");
  EXPECT_TRUE(FindByName("Second"));
  EXPECT_EQ(Golds(), 60 + 15);
}

TEST_F(BoxesTest, ARefusedMatchShowsNoRewardsAndPlayersCanLeave) {
  Open("ResultsGV", 0);
  // Reports more matches than anyone could have played in this time.
  for (int i = 0; i < 5; ++i) Store().GravemoorMatchEnded(1, 1);
  // This match is reported after the others, so the service refuses it. The page keeps its four
  // items and shows 0 in each.
  Open("ResultsGV", 1);
  const auto items = FindAll<MatchRewards::TournamentRewardItemView>();
  EXPECT_EQ(items.size(), 4u);
  for (const auto* item : items) EXPECT_EQ(item->RewardItemCount->text, "0");
  EXPECT_TRUE(CanQuit());
}

}
