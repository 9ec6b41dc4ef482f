// Runs each script successfully and with a refusal. A refusal must not change anything.
#include "tests/support/shop.h"

#include "services/backend/records/match_rewards.h"
#include "services/backend/records/player_settings_data.h"

namespace {

using Progress = PlayerSettingsData::PlayerProgress;
using Items = OrderedMap<std::string, ItemState>;
using Weapons = std::vector<WeaponState>;

const Json kMatch{{"score", 900}, {"kills", 7}, {"deaths", 2}, {"victory", true}, {"rating", 12}};

Json Claim(int box, int reward, int gunId = -1) {
  return {{"id", reward}, {"itemId", ""}, {"gunId", gunId}, {"box", box}};
}

class ScriptTest : public BackendTest {
 protected:
  Game game = Player("Ann");

  OwedRewards Owed() {
    return *ReadJson<OwedRewards>(game.Result("getOwedRewards").get<std::string>(), "getOwedRewards");
  }
  void ExpectError(const std::string& script, const Json& arguments) {
    const Json before = game.Everything();
    EXPECT_TRUE(game.Script(script, arguments).error) << script << " " << arguments;
    EXPECT_EQ(game.Everything(), before) << script << " " << arguments;
  }
  void ExpectRefusal(const std::string& script, const Json& arguments, const Json& result) {
    const Json before = game.Everything();
    EXPECT_EQ(game.Result(script, arguments), result) << script << " " << arguments;
    EXPECT_EQ(game.Everything(), before) << script << " " << arguments;
  }
};

TEST_F(ScriptTest, MatchesChangeStatisticsAndGrantRewards) {
  game.Result("matchEnded", kMatch);
  game.Result("matchEnded", {{"score", 5e9}, {"kills", 1}, {"deaths", 1}, {"victory", true}, {"rating", 0}});
  game.Result("matchEnded",
              {{"score", 1}, {"kills", 0}, {"deaths", 9}, {"victory", false}, {"rating", -500}});
  EXPECT_EQ(game.Statistic("NumOfBattles"), 3);
  EXPECT_EQ(game.Statistic("NumOfWins"), 1);  // a victory without rating is a draw
  EXPECT_EQ(game.Statistic("NumOfLesions"), 1);
  EXPECT_EQ(game.Statistic("NumOfKills"), 8);
  EXPECT_EQ(game.Statistic("MaxKills"), 7);
  EXPECT_EQ(game.Statistic("BestScore"), 100'000);
  EXPECT_EQ(game.Statistic("Rating"), 0);
  for (int box = 0; box < 4 + 2 + 2; ++box) EXPECT_EQ(game.Result("getReward", Claim(box, 6'000'010)), 1);
  EXPECT_EQ(game.Balance("GD"), 1080);
  ExpectRefusal("getReward", Claim(8, 6'000'010), 0);
}

// On one or two devices, and after restarts.
TEST_F(ScriptTest, UnopenedBoxesAreRemembered) {
  const auto open = [&](std::vector<int> boxes) {
    int paid = 0;
    for (const int box : boxes) paid += game.Result("getReward", Claim(box, 4'000'001)) != 0;
    return paid;
  };
  const auto expectLeft = [&](int boxes, std::vector<int> opened) {
    Restart();
    EXPECT_EQ(Owed().boxes, boxes);
    EXPECT_EQ(Owed().opened, opened);
  };
  ExpectRefusal("getReward", Claim(0, 4'000'001), 0);  // arrives before the match's report
  ExpectRefusal("unlockAwardBoxes", Json::object(), 0);
  game.Result("matchEnded", kMatch);
  EXPECT_EQ(open({8, 8, 8, 2}), 2) << "the best one pays once";
  expectLeft(2, {8, 2});
  EXPECT_TRUE(game.Script("getReward", Claim(9, 4'000'001)).error);

  // Unused boxes are added to those of the next match, and nine new ones appear when all are open.
  game.Result("matchEnded", kMatch);
  expectLeft(6, {});
  for (const int boxes : {2, 0}) EXPECT_EQ(game.Result("unlockBoxesForVideo"), boxes);
  for (const int boxes : {3, 0}) EXPECT_EQ(game.Result("unlockAwardBoxes"), boxes);
  EXPECT_EQ(game.Balance("GD"), 1000 - 15);
  EXPECT_EQ(open({0, 1, 2, 3, 4, 5, 6, 7, 8}), 9);
  expectLeft(2, {});
  EXPECT_EQ(open({8, 7, 6}), 2);
  expectLeft(0, {8, 7});
}

TEST_F(ScriptTest, TrainingPlayersAreAskedAfterEachMatchWhetherToEndIt) {
  const auto train = [this](bool isCompleted) {
    Progress progress = game.Stored<Progress>("Progress");
    progress.TrainingCompleted = isCompleted;
    game.Write("Progress", progress);
  };
  train(false);
  EXPECT_FALSE(Owed().training);
  for (int match = 0; match < 2; ++match) {
    game.Result("matchEnded", kMatch);
    EXPECT_TRUE(Owed().training) << match;
    game.Result("trainingGoesOn");
    EXPECT_FALSE(Owed().training) << match;
  }
  game.Result("matchEnded", kMatch);
  train(true);
  EXPECT_FALSE(Owed().training);
}

TEST_F(ScriptTest, ImpossiblyManyMatchesEarnNothing) {
  const auto report = [&](int times) {
    const int before = game.Statistic("NumOfBattles");
    for (int i = 0; i < times; ++i) game.Result("matchEnded", kMatch);
    return game.Statistic("NumOfBattles") - before;
  };
  EXPECT_EQ(report(50), 5);
  clock.Advance(50);
  EXPECT_EQ(report(50), 1);
  ExpectRefusal("gv_matchEnded", {{"score", 4000}, {"waves", 9}}, false);
  ExpectRefusal("tnm_matchEnded", {{"score", 9}, {"kills", 0}, {"deaths", 0}, {"victory", true}}, false);
  for (int i = 0; i < 100; ++i) {  // a player who leaves every match early, for a whole evening
    clock.Advance(50);
    EXPECT_EQ(report(1), 1);
  }
  clock.Advance(-86400);
  EXPECT_EQ(report(1), 1) << "the clock was wrong";
}

// The highest league may get one more.
TEST_F(ScriptTest, BoxesGiveNoMoreThanTheirTableAllows) {
  CatalogItem boxes, leagues;
  boxes.ItemId = "AwardBoxes";
  boxes.CustomData = R"([[{"AwardType":"Golds","Amount":7},{"AwardType":"Parts","Amount":3}],
                         [{"AwardType":"Golds","Amount":3}], [{"AwardType":"Parts","Amount":4}]])";
  leagues.ItemId = "more leagues";
  leagues.Tags = {"RangeOfLeague"};
  leagues.CustomData = R"([{"Name":"Gold","MatchBonus":1}])";
  economy.items.push_back(boxes), economy.items.push_back(leagues);
  economy.Index();
  game.Result("matchEnded", kMatch);
  for (const int other : {2, 3}) ExpectRefusal("getReward", Claim(other, 6'000'008), 0);
  for (const int box : {0, 1}) game.Result("getReward", Claim(box, 6'000'100));
  EXPECT_EQ(game.Balance("GD"), 1000 + 8 + 4);
  EXPECT_EQ(game.Result("getReward", Claim(2, 4'000'004)), 2);
}

TEST_F(ScriptTest, ImpossibleRewardsAreRefusedOrLimited) {
  game.Result("matchEnded", kMatch);
  for (const int code : {0, 9'000'001, 6'000'000, 1'000'001, -6'000'010})
    ExpectRefusal("getReward", Claim(0, code), 0);
  ExpectRefusal("getReward", Claim(0, 3'000'004, 99), 0);
  EXPECT_EQ(game.Result("getReward", Claim(0, 3'000'004, 16)), 2);
  EXPECT_EQ(game.Stored<Weapons>("Weapons").at(0).Blueprints, 4);
  game.Result("getReward", Claim(1, 6'000'999));
  EXPECT_EQ(game.Balance("GD"), 1050);  // limited to what a box can contain
}

// Scores are paid immediately with the report, because the player might never collect them. They don't use up
// a box.
TEST_F(ScriptTest, ScoresArePaidWithTheMatchReport) {
  struct Match {
    std::string script;
    int score, waves, golds, credits, grenades;
  };
  for (const Match& match : {Match{"gv_matchEnded", 4020, 81, 201, 1005, 40},
                             {"gv_matchEnded", 130, 7, 6, 32, 3},
                             {"gv_matchEnded", 10, 1, 0, 2, 0},
                             {"tnm_matchEnded", 2010, 0, 201, 1005, 0},
                             {"tnm_matchEnded", 25, 0, 3, 13, 0},
                             {"tnm_matchEnded", 0, 0, 1, 1, 0}}) {
    clock.Advance(60);
    const auto grenades = [&] { return game.Stored<Items>("Items").Get("Grenade").Amount; };
    const std::array before{game.Balance("GD"), game.Balance("CS"), grenades()};
    game.Result(
        match.script,
        {{"score", match.score}, {"waves", match.waves}, {"kills", 0}, {"deaths", 0}, {"victory", true}});
    const std::array gained{game.Balance("GD") - before[0], game.Balance("CS") - before[1],
                            grenades() - before[2]};
    EXPECT_EQ(gained, (std::array{match.golds, match.credits, match.grenades}))
        << match.script << match.score;
    ExpectRefusal("getReward", Claim(0, 6'000'001), 0);
  }
  EXPECT_EQ(game.Statistic("GV_BestScore"), 4020);
}

TEST_F(ScriptTest, TournamentMatchesHaveSeparateStatistics) {
  game.Result("tnm_matchEnded", {{"score", 10}, {"kills", 3}, {"deaths", 0}, {"victory", true}});
  EXPECT_EQ(game.Statistic("TNM_NumOfWins"), 1);
  EXPECT_EQ(game.Statistic("NumOfBattles"), 0);
  game.Result("tnm_reset");
  EXPECT_EQ(game.Statistic("TNM_NumOfWins"), 0);
}

TEST_F(ScriptTest, NewlyAddedStatisticsReachThePlayer) {
  for (const char* name : {"NumOfAssists", "TNM_NumOfAssists"})
    data.Run("INSERT INTO statistics VALUES (?, ?, 5, 0)", game.id, name);
  EXPECT_EQ(game.Statistic("NumOfAssists"), 5);
  EXPECT_EQ(game.Statistic("TNM_NumOfAssists"), 5);
  game.Result("tnm_reset");
  EXPECT_EQ(game.Statistic("NumOfAssists"), 5);
  EXPECT_EQ(game.Statistic("TNM_NumOfAssists"), 0);
}

TEST_F(ScriptTest, LevelsAreRewardedOneByOne) {
  ExpectRefusal("levelUpReward", Json::object(), "");
  Progress progress = game.Stored<Progress>("Progress");
  progress.CurrentLevel = 3;
  game.Write("Progress", progress);
  EXPECT_EQ(Owed().levels, 2);
  EXPECT_EQ(game.Result("levelUpReward"), R"({"GD":10,"CS":100})");
  EXPECT_EQ(game.Result("levelUpReward"), R"({"GD":20,"CS":200})");
  ExpectRefusal("levelUpReward", Json::object(), "");

  // Starting again doesn't grant the same rewards again, and there are no levels beyond the table.
  game.Ask("WriteUserData", {{"texts", Json::object()}, {"keysToRemove", {"Progress"}}});
  game.Write("Progress", {{"CurrentLevel", 1}});
  game.Write("Progress", {{"CurrentLevel", 3}});
  ExpectRefusal("levelUpReward", Json::object(), "");
  CatalogItem table;
  table.ItemId = "ScoresToLevelUp";
  table.CustomData = R"({"1":0,"2":100,"3":300,"4":600})";
  economy.items.push_back(table);
  economy.Index();
  game.Write("Progress", {{"CurrentLevel", 2'000'000'000}});
  EXPECT_EQ(game.Stored<Progress>("Progress").CurrentLevel, 4);
  EXPECT_EQ(game.Result("levelUpReward"), R"({"GD":20,"CS":200})");
  ExpectRefusal("levelUpReward", Json::object(), "");
}

TEST_F(ScriptTest, TheDailyBonusComesOnceADay) {
  const auto expectDay = [&](int claimed, int given, int result) {
    EXPECT_EQ(game.Result("dailyBonus", {{"day", claimed}}), result) << claimed;
    EXPECT_EQ(game.Stored<Progress>("Progress").DailyBonus->Day, given) << claimed;
  };
  expectDay(2, 1, 3);  // nobody can start with a later day
  EXPECT_EQ(game.Balance("GD"), 1005);
  ExpectRefusal("dailyBonus", {{"day", 1}}, 0);  // a request may arrive twice
  clock.Advance(21 * 3600);
  expectDay(2, 2, 3);
  clock.Advance(-3600);
  ExpectRefusal("dailyBonus", {{"day", 3}}, 0);
  clock.Advance(22 * 3600);
  expectDay(3, 3, 2);
  EXPECT_EQ(game.Stored<Progress>("Progress").Parts, 5);
  clock.Advance(21 * 3600);
  expectDay(3, 1, 3);  // the best day can't be repeated
  clock.Advance(-30 * 86400);
  expectDay(1, 1, 3);  // the clock had been wrong
  clock.Advance(21 * 3600);
  expectDay(3, 1, 3);  // days can't be skipped
}

// In January 2038, the seconds since 1970 no longer fit into an int.
TEST_F(ScriptTest, TheDailyBonusContinuesAfterJanuary2038) {
  clock.SetUtc(DateTime(2038, 1, 18, 12, 0, 0, DateTime::Kind::Utc));
  Game bob = Player("Bob");
  for (int day = 1; day <= 3; ++day) {
    EXPECT_NE(bob.Result("dailyBonus", {{"day", day}}), 0) << day;
    const auto given = *bob.Stored<Progress>("Progress").DailyBonus;
    EXPECT_EQ(given.Day, day);
    EXPECT_EQ(given.TimeLastRequest, clock.Utc().UnixMilliseconds() / 1000);
    clock.Advance(24 * 3600);
  }
}

TEST_F(ScriptTest, TrialsUpgradesAndAssemblingArePaidOnce) {
  const Json rifle{{"itemId", "rifle"}, {"level", 1}, {"catalogVersion", "Alpha_13"}};
  for (int i = 0; i < 2; ++i) {  // as if pressed twice
    EXPECT_EQ(game.Result("getTrial", rifle), 60);
    EXPECT_EQ(game.Result("upgradeItem", rifle), true);
    EXPECT_EQ(game.Result("accelerateItemNow", rifle), true);
  }
  EXPECT_EQ(game.Balance("GD"), 1000 - 15 - 30 - 120);
  WeaponState state = game.Stored<Weapons>("Weapons").at(0);
  EXPECT_TRUE(state.Assembled);
  EXPECT_EQ(state.Blueprints, 10);
  EXPECT_EQ(state.UpgradeLevel, 1);
  EXPECT_GT(state.TrialTimestamp, clock.Utc().UnixSeconds());
  game.Read();
  state.MasteryScore = 90;
  game.Write("Weapons", Json{state});
  clock.Advance(3601);
  EXPECT_EQ(game.Result("getTrial", rifle), 60);  // free, because the player has built it in the meantime
  EXPECT_EQ(game.Result("upgradeItem", {{"itemId", "rifle"}, {"level", 2}}), true);
  EXPECT_EQ(game.Balance("GD"), 1000 - 15 - 30 - 120 - 60);
  state = game.Stored<Weapons>("Weapons").at(0);
  EXPECT_EQ(state.UpgradeLevel, 2);
  EXPECT_EQ(state.MasteryScore, 0) << "it is earned anew";
  state.Assembled = false;
  game.Write("Weapons", Json{state});
  clock.Advance(3601);
  game.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 770}});
  ExpectRefusal("getTrial", rifle, 0);
  ExpectRefusal("upgradeItem", {{"itemId", "rifle"}, {"level", 3}}, false);
  ExpectRefusal("accelerateItemNow", rifle, false);
  ExpectRefusal("accelerateItemNow", {{"itemId", "Kestrun::BodyArmor::Armor2"}}, false);  // it isn't for sale
  ExpectRefusal("getTrial", {{"itemId", "skin_a"}, {"catalogVersion", "Alpha_13"}}, 0);
}

TEST_F(ScriptTest, ConsumablesAndSecondSlotsCanBeBought) {
  using Slots = OrderedMap<std::string, int>;
  const Slots both{{"MedKit", 2}, {"Grenade", 2}};
  EXPECT_EQ(game.Result("buyConsumablesPack", {{"type", "MedKit"}, {"slot", false}}), 1);
  EXPECT_EQ(game.Stored<Items>("Items").Get("MedKit").Amount, 10);
  EXPECT_EQ(game.Result("buyConsumablesPack", {{"type", "MedKit"}, {"slot", true}}), 1);
  EXPECT_EQ(game.Stored<Slots>("Slots"), both);
  EXPECT_EQ(game.Result("buyConsumablesPack", {{"type", "Grenade"}, {"slot", 1}}), 1);

  // Players who have paid but got only one of the two slots receive the other.
  game.Ask("WriteUserData", {{"texts", Json::object()}, {"keysToRemove", {"Slots"}}});
  game.Write("Slots", {{"MedKit", 2}, {"Grenade", 1}});
  EXPECT_EQ(game.Result("buyConsumablesPack", {{"type", "MedKit"}, {"slot", true}}), 1);
  EXPECT_EQ(game.Stored<Slots>("Slots"), both);
  EXPECT_EQ(game.Balance("GD"), 1000 - 50 - 70);

  game.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 850}});
  ExpectRefusal("buyConsumablesPack", {{"type", "MedKit"}, {"slot", 0}}, 0);
}

Json Goods(const char* type, const char* id, int count, const char* tag = "") {
  return {{"type", type},   {"itemID", id}, {"gunID", -1},
          {"count", count}, {"tag", tag},   {"catalogVersion", "Alpha_13"}};
}

Json Crate(const char* id, Json ids, Json types, Json counts) {
  return {{"crateId", id},
          {"itemIDs", ids},
          {"types", types},
          {"counts", counts},
          {"catalogVersion", "Alpha_13"}};
}

TEST_F(ScriptTest, ItemsAreSoldAtTheCataloguesPrice) {
  game.Result("addItem", Goods("Weapon", "rifle", 1));
  EXPECT_TRUE(game.Owns("rifle"));
  EXPECT_TRUE(game.Stored<Weapons>("Weapons").at(0).Paid);
  game.Result("addItem", Goods("Blueprint", "Kestrun::BodyArmor::Armor2", 3));
  EXPECT_EQ(game.Stored<Items>("Items").Get("Kestrun::BodyArmor::Armor2").Blueprints, 3);
  EXPECT_EQ(game.Balance("GD"), 1000 - 300 - 24);
  ExpectError("addItem", Goods("Consumable", "parts_small", 1));  // it has no price
  ExpectError("addItem", Goods("Weapon", "unknown", 1));
  ExpectError("addItem", Goods("Weapon", "rifle", 101));
  ExpectError("addItem", Goods("Weapon", "rifle", 3));  // too expensive
}

TEST_F(ScriptTest, NobodyPaysForNothingOrAnUnseenPrice) {
  Json armor = Goods("Blueprint", "Kestrun::BodyArmor::Armor2", 1);
  Json crate = Crate("Crate_gold", {"item_gold"}, {"Golds"}, {25});
  armor["price"] = 7, crate["price"] = 89;
  ExpectError("addItem", armor);
  ExpectError("addCrateItems", crate);
  armor["price"] = 8, crate["price"] = 90;
  game.Result("addItem", armor);
  game.Result("addCrateItems", crate);

  game.Result("addItem", Goods("Weapon", "rifle", 1));
  ExpectError("addItem", Goods("Weapon", "rifle", 1));
  ExpectError("addItem", Goods("Blueprint", "rifle", 1));

  for (CatalogItem& item : economy.items) {
    if (item.ItemId == "medkit_pack_big")
      item.CustomData = R"({"isPack":true,"packItemID":"MedKits","packItemCount":9})";
  }
  ExpectError("addItem", Goods("Consumable", "medkit_pack_big", 1));
}

TEST_F(ScriptTest, TheBlackMarketSellsOnlyItsCurrentItems) {
  ExpectError("addItem", Goods("Consumable", "parts_small", 1, "BlackMarket"));
  ExpectError("blackMarketAddNew", {{"itemId", "boost_damage"}, {"catalogVersion", "Alpha_13"}});
  game.Result("blackMarketAddNew", {{"itemId", "market_1"}, {"catalogVersion", "Alpha_13"}});
  ExpectError("blackMarketAddNew", {{"itemId", "market_1"}, {"catalogVersion", "Alpha_13"}});
  game.Result("addItem", Goods("Consumable", "parts_small", 1, "BlackMarket"));  // for watching a video
  EXPECT_EQ(game.Stored<Progress>("Progress").Parts, 5);
  ExpectError("addItem", Goods("Consumable", "parts_small", 1, "BlackMarket"));  // only once
  ExpectError("addItem", Goods("Weapon", "rifle", 1, "BlackMarket"));
  EXPECT_LT(game.Stored<Progress>("Progress").FreeBMRefreshTime, clock.Utc());
  game.Result("blackMarketAddNew",
              {{"itemId", "market_1"}, {"replaces", true}, {"catalogVersion", "Alpha_13"}});
  EXPECT_GT(game.Stored<Progress>("Progress").FreeBMRefreshTime, clock.Utc()) << "once a day";
  ExpectError("blackMarketAddNew",
              {{"itemId", "market_1"}, {"replaces", true}, {"catalogVersion", "Alpha_13"}});
  const auto held = game.Ask("PlayerData", {{"parts", 0}}).result.get<PlayerDataAnswer>().inventory;
  EXPECT_EQ(std::ranges::count(held, "market_1", &InventoryItem::ItemId), 1);
  // A new container has new goods.
  game.Result("addItem", Goods("Consumable", "parts_small", 1, "BlackMarket"));
  clock.Advance(25 * 3600);
  EXPECT_FALSE(game.Owns("market_1"));
  game.Result("blackMarketAddNew", {{"itemId", "market_1"}, {"catalogVersion", "Alpha_13"}});
}

TEST_F(ScriptTest, CratesGiveOnlyPossibleContents) {
  game.Result("addCrateItems", Crate("Crate_gold", {"item_gold", "rifle", "rifle", "skin_a"},
                                     {"Golds", "Blueprint", "Blueprint", "Skin"}, {25, 2, 4, 1}));
  EXPECT_EQ(game.Balance("GD"), 1000 - 90 + 25);
  EXPECT_EQ(game.Stored<Weapons>("Weapons").at(0).Blueprints, 6);
  EXPECT_TRUE(game.Owns("skin_a"));
  ExpectError("addCrateItems", Crate("Crate_gold", {"item_gold"}, {"Golds"}, {26}));
  ExpectError("addCrateItems", Crate("Crate_gold", {"item_gold", "item_gold"}, {"Golds", "Golds"}, {25, 25}));
  ExpectError("addCrateItems", Crate("Crate_gold", {"rifle"}, {"Blueprint"}, {7}));
  ExpectError("addCrateItems", Crate("Crate_gold", {"skin_a"}, {"Skin"}, {1}));  // already owned
  ExpectError("addCrateItems",
              Crate("Crate_gold", {"Kestrun::BodyArmor::Armor2"}, {"Blueprint"}, {1}));  // not unlocked yet
  ExpectError("addCrateItems", Crate("Crate_gold", Json::array(), Json::array(), Json::array()));
  ExpectError("addCrateItems", Crate("Crate_free_1", {"item_credits"}, {"Credits"}, {30}));
}

TEST_F(ScriptTest, TheFreeCrateAndCreditsBecomeAvailableAgain) {
  const Json crate = Crate("Crate_free_1", {"item_credits"}, {"Credits"}, {30});
  game.Result("addFreeCrateItems", crate);
  game.Result("addFreeCurrency", {{"catalogVersion", "Alpha_13"}});
  EXPECT_EQ(game.Balance("CS"), 500 + 30 + 75);
  EXPECT_EQ(game.Stored<Progress>("Progress").FreeCrateTime, clock.Utc() + TimeSpan::FromHours(12));
  const auto marks = game.Ask("PlayerData", {{"parts", 0}}).result.get<PlayerDataAnswer>().inventory;
  for (const InventoryItem& mark : marks)  // using up the marking items must not shorten the wait
    EXPECT_TRUE(game.Ask("Consume", {{"itemInstance", mark.ItemInstanceId}, {"count", 1}}).error);
  ExpectError("addFreeCrateItems", crate);
  ExpectError("addFreeCurrency", {{"catalogVersion", "Alpha_13"}});
  ExpectError("addFreeCrateItems", Crate("Crate_gold", {"item_gold"}, {"Golds"}, {25}));
  clock.Advance(12 * 3600 + 1);
  game.Result("addFreeCrateItems", crate);
  game.Result("addFreeCurrency", {{"catalogVersion", "Alpha_13"}});
}

TEST_F(ScriptTest, WaitsAreShortenedAfterTheClockWasSetBack) {
  const auto takeAll = [this] {
    game.Result("addFreeCrateItems", Crate("Crate_free_1", {"item_credits"}, {"Credits"}, {30}));
    game.Result("addFreeCurrency", {{"catalogVersion", "Alpha_13"}});
    for (const bool replaces : {false, true}) {
      game.Result("blackMarketAddNew",
                  {{"itemId", "market_1"}, {"replaces", replaces}, {"catalogVersion", "Alpha_13"}});
    }
  };
  for (const double hours : {10, 72}) {
    SCOPED_TRACE(hours);
    takeAll();
    clock.SetUtc(clock.Utc() - TimeSpan::FromHours(hours));
    game.SignIn("identity of Ann", "phone of Ann");
    clock.Advance(4 * 3600 + 1);
    game.Result("addFreeCurrency", {{"catalogVersion", "Alpha_13"}});
    for (int day = 0; day < 4; ++day) {
      clock.Advance(24 * 3600);
      EXPECT_LE(game.Stored<Progress>("Progress").FreeBMRefreshTime, clock.Utc());
      takeAll();
    }
    clock.Advance(24 * 3600);
  }
}

TEST_F(ScriptTest, LeagueCratesAreGrantedOnceTheRatingIsReached) {
  for (CatalogItem& item : economy.items) {
    if (item.ItemId == "Leagues") {
      item.CustomData = R"([{"Name": "Bronze"},
                            {"Name": "Silver", "InitialRating": 100, "WelcomeReward": "Crate_gold"},
                            {"Name": "Gold", "InitialRating": 140, "WelcomeReward": "Crate_gold"}])";
    }
  }
  const Json crate = Crate("Crate_gold", Json::array(), Json::array(), Json::array());
  ExpectError("addLeagueCrateItems", crate);
  game.Result("matchEnded", {{"score", 1}, {"kills", 0}, {"deaths", 0}, {"victory", true}, {"rating", 150}});
  for (const char* league : {"Silver", "Gold"}) {  // in the order in which the game announces them
    EXPECT_FALSE(game.Stored<Progress>("Progress").LeagueWasOpened.Get(league));
    game.Result("addLeagueCrateItems", crate);
    EXPECT_TRUE(game.Stored<Progress>("Progress").LeagueWasOpened.Get(league));
  }
  ExpectError("addLeagueCrateItems", crate);
}

TEST_F(ScriptTest, FreePacksAndTournamentSkinsAreGrantedOnce) {
  game.Result("getFreePack", {{"packId", "free_pack"}, {"catalogVersion", "Alpha_13"}});
  ExpectError("getFreePack", {{"packId", "free_pack"}, {"catalogVersion", "Alpha_13"}});
  ExpectError("getFreePack", {{"packId", "sold_pack"}, {"catalogVersion", "Alpha_13"}});
  const Json version{{"catalogVersion", "Alpha_13"}};
  ExpectError("getTournamentSkin", version);
  PlayerSettingsData::TournamentData tournament;
  tournament.winsForSkins = 3;
  const auto win = [&] {
    for (int i = 0; i < 3; ++i)
      game.Result("tnm_matchEnded", {{"score", 1}, {"kills", 0}, {"deaths", 0}, {"victory", true}});
    game.Write("Tournament", tournament);
  };
  win();
  EXPECT_EQ(game.Result("getTournamentSkin", version), "skin_a");
  ExpectError("getTournamentSkin", version);  // the game still counts the same wins
  game.Write("Tournament", PlayerSettingsData::TournamentData());
  game.Write("Tournament", tournament);
  ExpectError("getTournamentSkin", version);  // no new wins yet
  clock.Advance(600);
  win();
  EXPECT_EQ(game.Result("getTournamentSkin", version), "skin_b");
}

TEST_F(ScriptTest, PurchasesNeedTheRightPriceAndCurrency) {
  const auto buy = [&](const char* code, int price, const char* item = "skin_a") {
    return game.Ask("Purchase", {{"item", item}, {"code", code}, {"price", price}, {"version", "Alpha_13"}});
  };
  EXPECT_TRUE(buy("GD", 0, "Kestrun::BodyArmor::Armor2").error);  // its price is in Credits
  EXPECT_TRUE(buy("GD", 1).error);
  EXPECT_TRUE(buy("CS", 40).error);
  EXPECT_FALSE(buy("GD", 40).error);
  EXPECT_FALSE(buy("GD", 40).error);  // repeated, as if the first answer had been lost
  EXPECT_FALSE(buy("GD", 100, "market_1").error);
  EXPECT_TRUE(buy("GD", 100, "market_1").error);  // the player already has this container
  EXPECT_EQ(game.Balance("GD"), 860);
}

TEST_F(ScriptTest, AStorePurchaseIsGrantedOnceToOnePlayer) {
  const Json purchase{{"product", "store.gold_pile"}, {"receipt", "r"}, {"transaction", "t1"}};
  EXPECT_FALSE(game.Ask("GrantStorePurchase", purchase).error);
  EXPECT_FALSE(game.Ask("GrantStorePurchase", purchase).error);
  EXPECT_EQ(game.Balance("GD"), 1500);
  const auto others = Player("Bob").Ask("GrantStorePurchase", purchase);
  ASSERT_TRUE(others.error);
  // With this code, the game stops repeating the request.
  EXPECT_EQ(others.error->code, BackendError::kGrantedToAnother);
  const Json notForMoney{{"product", "free_pack"}, {"receipt", "r"}, {"transaction", "t2"}};
  EXPECT_TRUE(game.Ask("GrantStorePurchase", notForMoney).error);
}

// Simulates the tournament service, which knows the awards of each session. Here, sessions have the names of
// their players.
class PrizeTest : public BackendTest {
 protected:
  PrizeTest() : prizes(data, economy, clock, dice, WithTournaments()) {}
  BackendAnswer Answer(const BackendRequest& request) override { return prizes.Handle(request); }
  BackendOptions WithTournaments() {
    BackendOptions options = Options();
    options.tournaments.claim = [](const auto& session, const auto&, const auto& ids) {
      std::vector<TournamentAward> awards;
      for (const std::string& id : ids) awards.push_back({id, "prize_gold", id.substr(0, 3), session});
      return std::optional(awards);
    };
    options.tournaments.fulfill = [this](const auto&, const auto&, const auto& ids) {
      fulfilled += static_cast<int>(ids.size());
    };
    return options;
  }
  BackendServer prizes;
  int fulfilled = 0;
};

TEST_F(PrizeTest, EachPrizeIsGrantedOnceToOnePlayerPerAccount) {
  Game ann = Player("Ann"), bob = Player("Bob");
  struct Claim {
    Game& who;
    const char *player, *award;
    int credits;  // the reward
    bool isRefused = false;
  };
  for (const Claim& claim : {Claim{ann, "p1", "m-1 gold", 500}, Claim{ann, "p1", "m-1 gold", 0},
                             Claim{ann, "p2", "m-1 silver", 0, true}, Claim{bob, "p2", "m-1 silver", 500},
                             Claim{bob, "p1", "m-1 gold", 0, true}, Claim{ann, "p2", "m-2 gold", 500}}) {
    const int before = claim.who.Balance("CS");
    const BackendAnswer answer = claim.who.Script(
        "makeHTTPClaimPrizes",
        {{"sessionId", claim.player}, {"sessionApiKey", "key"}, {"prizesList", {claim.award}}});
    EXPECT_EQ(answer.error.has_value(), claim.isRefused) << claim.player << claim.award;
    EXPECT_EQ(claim.who.Balance("CS") - before, claim.credits) << claim.player << claim.award;
  }
  EXPECT_EQ(fulfilled, 4);
}

}
