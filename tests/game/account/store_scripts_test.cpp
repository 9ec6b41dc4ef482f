// Requests that pages wait for: each gets exactly one answer, whatever happens.
#include "services/backend/records/match_rewards.h"
#include "services/backend/records/reward_code.h"
#include "tests/game/account/store_test.h"

namespace {

using Goods = PlayFabStore::CrateGoods;

// Writes whatever a request's callbacks report into one string, so a single comparison covers
// several failures: no answer leaves "", a repeated one gives "yesyes", and success followed by
// failure gives "yesno". The callbacks keep a pointer to this object, so it must outlive the
// requests they were passed to.
struct Answers {
  std::string all;
  Callback Say(std::string what) {
    return [this, what] { all += what; };
  }
  Callback Yes() { return Say("yes"); }
  Else No() {
    return [this](const BackendError&) { all += "no"; };
  }
  CallbackOf<int> Number() {
    return [this](int number) { all += std::to_string(number); };
  }
  CallbackOf<std::string> Text(std::string what) {
    return [this, what](const std::string& text) { all += what + " " + text; };
  }
};

struct Case {
  const char* name;
  std::function<void(PlayFabStore&, Answers&)> call;
  // The answers for a rich player, and for one without Golds who isn't due anything.
  std::string granted, refused;
};

// The cases run in this order on one account, so each starts from what the earlier ones left
// behind. The last two expect "no" even from the rich player, because they pass an empty list of
// prizes and empty goods.
const std::vector<Case> kCases = {
    {"getTrial", [](auto& store, auto& a) { store.GetTrial("rifle", a.Number(), a.No()); }, "60", "no"},
    {"upgradeItem", [](auto& store, auto& a) { store.UpgradeItem("rifle", a.Yes(), a.No()); }, "yes", "no"},
    {"accelerateItemNow", [](auto& store, auto& a) { store.AccelerateItemNow("rifle", a.Yes(), a.No()); },
     "yes", "no"},
    {"unlockAwardBoxes", [](auto& store, auto& a) { store.UnlockAwardBoxes(a.Number(), a.No()); }, "3", "no"},
    {"buyConsumablesPack",
     [](auto& store, auto& a) { store.BuyConsumablesPack("MedKit", false, a.Number(), true, a.No()); }, "1",
     "no"},
    {"addItem",
     [](auto& store, auto& a) {
       store.AddItem("Blueprint", "Kestrun::BodyArmor::Armor2", -1, 1, "", a.Yes(), a.No());
     },
     "yes", "no"},
    {"addCrateItems",
     [](auto& store, auto& a) {
       store.AddCrateItems("Crate_gold", Goods{{"item_gold"}, {"Golds"}, {25}}, a.Yes(), a.No());
     },
     "yes", "no"},
    {"addFreeCrateItems",
     [](auto& store, auto& a) {
       store.AddFreeCrateItems("Crate_free_1", Goods{{"item_credits"}, {"Credits"}, {30}}, a.Yes(), a.No());
     },
     "yes", "no"},
    {"getFreePack", [](auto& store, auto& a) { store.GetFreePack("free_pack", a.Text("yes"), a.No()); },
     "yes free_pack", "no"},
    {"blackMarketAddNew", [](auto& store, auto& a) { store.BlackMarketAddNew("market_1", a.Yes(), a.No()); },
     "yes", "no"},
    {"addFreeCurrency", [](auto& store, auto& a) { store.AddFreeCurrency(a.Yes(), a.No()); }, "yes", "no"},
    {"getTournamentSkin", [](auto& store, auto& a) { store.GetTournamentSkin(a.Text("yes"), a.Say("no")); },
     "yes skin_a", "no"},
    {"makeHTTPClaimPrizes", [](auto& store, auto& a) { store.ClaimPrizes({}, a.Yes(), a.No()); }, "no", "no"},
    {"addLeagueCrateItems",
     [](auto& store, auto& a) { store.AddLeagueCrateItems("Crate_gold", {}, a.Yes(), a.No()); }, "no", "no"},
};

class StoreScriptsTest : public StoreTest {
 protected:
  // Starts one request and returns its answer. The check before Play() requires the answer to come
  // later than the call itself, even when it is a refusal. The answer then has 0.1 seconds to
  // arrive, since the callbacks point to the local variable.
  std::string AnswerTo(const Case& one) {
    Answers answers;
    one.call(Store(), answers);
    EXPECT_EQ(answers.all, "") << one.name << " got its answer during the call";
    Play(0.1f);
    return answers.all;
  }
};

TEST_F(StoreScriptsTest, EachCallIsAnsweredOnce) {
  SignIn();
  Load();
  // Three victories in the tournament, together with winsForSkins = 3 below, prepare the case that
  // asks for a tournament skin.
  for (int i = 0; i < 3; ++i)
    OtherDevice().Result("tnm_matchEnded", {{"score", 1}, {"kills", 0}, {"deaths", 0}, {"victory", true}});
  Store().MatchEnded(1, 0, 0, true, 0);
  Profile()->Tournament.winsForSkins = 3;
  Store().CommitUserData("Tournament", JsonText(Profile()->Tournament));
  Push();
  for (const Case& one : kCases) {
    const Json stored = OtherDevice().Everything();
    EXPECT_EQ(AnswerTo(one), one.granted) << one.name;
    // Compares two booleans: a refused request must leave the stored data exactly as it was, and a
    // granted one must have changed something.
    EXPECT_EQ(OtherDevice().Everything() == stored, one.granted == "no") << one.name;
  }

  Load();
  EXPECT_EQ(Profile()->Currency->Get("GD"), OtherDevice().Balance("GD"));
  Profile()->WeaponOf(16)->Assembled = false;
  Store().CommitUserData("Weapons", JsonText(Profile()->Weapons));
  Push();
  clock.Advance(3601);
  // Takes away exactly what the player has, so the balance becomes 0 whatever the granted cases
  // have spent or added.
  Store().CommitAndPushCurrency("GD", -Profile()->Currency->Get("GD"));
  PlayFrame();
  // Taken after the currency was pushed, so that a difference at the end can only come from the
  // refused requests.
  const Json before = OtherDevice().Everything();
  for (const Case& one : kCases) EXPECT_EQ(AnswerTo(one), one.refused) << one.name;
  EXPECT_EQ(OtherDevice().Everything(), before);
}

// Pages disable their buttons until the answer arrives, and popups wait for it, so there must always be one.
TEST_F(StoreScriptsTest, RequestsFailWithoutASessionSoNobodyWaitsForThem) {
  // Nobody has signed in here, so the expected answer is "no" rather than the text in the table.
  // AnswerTo() also checks that this failure isn't reported during the call.
  for (const Case& one : kCases) EXPECT_EQ(AnswerTo(one), "no") << one.name;
  std::string answers;
  // These three have no callback for errors. They report a failure through an empty result
  // instead: 0 boxes, an empty map, or false. Three answers make "nonono", so a missing or
  // repeated one changes the length.
  Store().GetOwedRewards([&](const OwedRewards& owed) { answers += owed.boxes == 0 ? "no" : "yes"; });
  Store().LevelUpReward([&](const auto& reward) { answers += reward.Empty() ? "no" : "yes"; });
  Store().GetReward(0, 0, "", -1, false, [&](bool granted) { answers += granted ? "yes" : "no"; });
  Play(0.1f);
  EXPECT_EQ(answers, "nonono");
}

TEST_F(StoreScriptsTest, RewardsReloadTheChangedData) {
  SignIn();
  Load();
  Profile()->Progress.Experience = 500;
  Store().CommitUserData("Progress", JsonText(Profile()->Progress));
  Store().PushUserData(nullptr, {}, {});  // before the rewards, because these load the profile again
  Store().MatchEnded(100, 3, 2, true, 10);
  std::vector<bool> granted;
  const auto note = [&](bool isGranted) { granted.push_back(isGranted); };
  // The first argument tells the boxes apart: 0 and 1 are granted, and the repeated 1 is refused.
  // That is why Parts ends at 5 and not at 10.
  Store().GetReward(0, EncodeReward({RewardKind::Golds, 25}), "", -1, false, note);
  Store().GetReward(1, EncodeReward({RewardKind::Parts, 5}), "", -1, false, note);
  // This box is already open.
  Store().GetReward(1, EncodeReward({RewardKind::Parts, 5}), "", -1, false, note);
  Play(0.1f);
  EXPECT_EQ(granted, (std::vector{true, true, false}));
  // The account starts with 1000 Golds, and the first box adds 25. The daily bonus below adds 5
  // more, once: 1030 after both rounds.
  EXPECT_EQ(Profile()->Currency->Get("GD"), 1025);
  EXPECT_EQ(Profile()->Progress.Parts, 5);
  EXPECT_EQ(Profile()->Progress.Experience, 500);
  EXPECT_EQ(OtherDevice().Statistic("NumOfWins"), 1);

  for (int i = 0; i < 2; ++i) {  // the second time, the bonus isn't due
    Store().DailyBonus(1);
    Play(0.1f);
    EXPECT_EQ(Profile()->Currency->Get("GD"), 1030);
  }
}

TEST_F(StoreScriptsTest, ANewLevelIsRewardedOnce) {
  SignIn();
  Load();
  // The initial profile has level 1, so this is one new level. The first request pays 10 Golds for
  // it, and the second gets an empty map because nothing is owed any more.
  Profile()->Progress.CurrentLevel = 2;
  Store().CommitUserData("Progress", JsonText(Profile()->Progress));
  Push();
  std::vector<OrderedMap<std::string, int>> rewards;
  for (int i = 0; i < 2; ++i) {
    Store().LevelUpReward([&](const auto& reward) { rewards.push_back(reward); });
    PlayFrame();
  }
  // Stops the test here if an answer is missing or repeated, since the next lines read the
  // elements by index.
  ASSERT_EQ(rewards.size(), 2u);
  EXPECT_EQ(rewards[0].Get("GD"), 10);
  EXPECT_TRUE(rewards[1].Empty());
}

}
