// What PlayFabManager decides itself: when to save, when to ask for the time, levels and leagues.
#include "tests/game/account/store_test.h"

namespace {

// Checks the manager's timing by playing exact spans of time and looking at the backend through a
// second device, which sees only what was really sent. The last test puts levels into the
// catalogue before signing in and then reads leagues and scores through the manager.
class ManagerTest : public StoreTest {
 protected:
  PlayFabManager& manager = *PlayFabManager::Instance();
};

TEST_F(ManagerTest, QuickChangesAreSentInOnePush) {
  SignIn();
  Load();
  PlayerSettingsData::PlayerProgress progress = Profile()->Progress;
  progress.Parts = 7;
  manager.SetUserDataWDelay("Progress", JsonText(progress), 5);
  Play(1);
  // A second change doesn't extend the wait. The first falls due after 5 seconds, so nothing is
  // stored at 4.9, and at 5.1 both are, although this one was made at 1.
  manager.SetUserDataWDelay("Info", R"({"City":"Aberdeen"})", 5);
  Play(3.9f);
  EXPECT_EQ(OtherDevice().Stored<PlayerSettingsData::PlayerProgress>("Progress").Parts, 0);
  Play(0.2f);
  EXPECT_EQ(OtherDevice().Stored<PlayerSettingsData::PlayerProgress>("Progress").Parts, 7);
  EXPECT_EQ(OtherDevice().Stored<PlayerSettingsData::PlayerInfo>("Info").City, "Aberdeen");
}

TEST_F(ManagerTest, TheTimeIsRequestedOnceInSevenSeconds) {
  SignIn();
  Store();
  std::string answered;
  const auto say = [&](const char* who) { return [&answered, who] { answered += who; }; };
  EXPECT_TRUE(manager.GetTime([&] {
    answered += "A";
    manager.GetTime(say("C"));  // a callback may ask again, and waits like any other caller
  }));
  Play(3);
  EXPECT_FALSE(manager.GetTime(say("B")));
  Play(3);
  EXPECT_FALSE(manager.CanGetTime());
  EXPECT_EQ(answered, "A");
  Play(1.1f);
  EXPECT_EQ(answered, "ACB");  // each caller waits independently of the others
  // The callers served at about seven seconds started a new waiting period, so D has to wait as
  // well.
  EXPECT_FALSE(manager.GetTime(say("D")));
  Play(14);
  EXPECT_EQ(answered, "ACBD");
  EXPECT_TRUE(manager.CanGetTime());
}

TEST_F(ManagerTest, LevelsAndLeaguesComeFromTheCatalogue) {
  EXPECT_FALSE(manager.TryGetLeague(5));
  CatalogItem levels;
  levels.ItemId = "levels";
  levels.Tags = {"ScoresToLevelUp"};
  levels.CustomData = R"({"2": 100})";
  economy.items.push_back(levels);
  economy.Index();
  SignIn();
  Load();
  const auto league = [&](int rating) { return manager.TryGetLeague(rating).value_or(LeagueData()).Name; };
  EXPECT_EQ(league(99), "Bronze");
  EXPECT_EQ(league(5000), "Silver");
  manager.SetStatistics("Rating", 100);
  // A negative rating stands for the player's own, here 100, which already belongs to Silver.
  EXPECT_EQ(league(-1), "Silver");

  std::vector<std::int64_t> scores;
  // Level 3 has no entry, so the call fails, but the score found for level 2 stays in the list.
  EXPECT_FALSE(manager.TryGetScoresToLevelUp({2, 3}, scores));
  EXPECT_EQ(scores, std::vector<std::int64_t>{100});
}

}
