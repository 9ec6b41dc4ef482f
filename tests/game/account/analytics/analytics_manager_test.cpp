// The game's reports about its players.
#include "game/account/analytics/analytics_manager.h"

#include "engine/storage/resources.h"
#include "engine/storage/settings.h"
#include "game/account/analytics/analytics_queue.h"
#include "tests/game/account/analytics/analytics_log.h"
#include "tests/game/account/store_test.h"

namespace {

// Feeds the analytics manager with game events and compares the exact text that arrives in the
// service's log. Tests call a Track method and then Sent(), which plays a second for delivery and
// returns only what the log has gained since the previous call. An expected string therefore also
// proves the order of the events and that nothing else was sent. The manager's memory of earlier
// reports lasts for the whole test, so the order of the calls matters.
constexpr const char *kGunSkin = "Kestrun::WeaponSkin::GunID16::Blaze",
                     *kBodySkin = "Kestrun::BodySkin::Armor2::Frost";
// The odd capitals show that reports normalise the name: "Blaze OF Glory" is expected as "Blaze of
// glory".
constexpr const char* kTexts = R"({
  "locales": {"en": "English"},
  "localization": {"English": {"localizeItems": {"blaze": "Blaze OF Glory", "frost": ""}}}})";

class AnalyticsTest : public StoreTest {
 protected:
  AnalyticsTest() {
    Resources::Add("Localization/GameLocalize", std::make_shared<TextResource>(kTexts));
    AddSkin(kGunSkin, "blaze");
    AddSkin(kBodySkin, "frost");
    // Without a waiting time between events, a whole series arrives within the one second that
    // Sent() plays.
    NorvelAnalyticsEventManager::Instance()->DefaultWaitTime = 0;
    Settings::SetInt("TutorialComplete", 1);
  }
  // Clones an existing skin, so the new one differs only in its id and name. Index() has to follow
  // the change to the items so that the new id can be found.
  void AddSkin(const char* id, const char* name) {
    CatalogItem skin = *economy.Find("skin_a");
    skin.ItemId = id;
    skin.DisplayName = name;
    economy.items.push_back(skin);
    economy.Index();
  }
  std::string Sent() {
    Play(1);
    return log.New("|");
  }
  // Writes the look straight into the current loadout, so a test must sign in and load the profile
  // first.
  static void Wear(const std::string& character) {
    Profile()->Loadouts[Profile()->CurrentLoadout]->CustomizationSet =
        R"({"ActiveItems":["Kestrun::BodyArmor::Armor1",")" + character + "\"]}";
  }
  AnalyticsManager& manager = *AnalyticsManager::Instance();
  AnalyticsLog log;
};

TEST_F(AnalyticsTest, MilestonesAreReportedOnce) {
  manager.TrackBattle(8);
  EXPECT_THAT(Sent(), testing::EndsWith("|Battle 8 Complete|"));
  // The step from 8 to 25 reports each milestone passed on the way, 9, 10 and 20. There is no
  // event for 25, which isn't a milestone itself.
  manager.TrackBattle(25);
  EXPECT_EQ(Sent(), "Battle 9 Complete|Battle 10 Complete|Battle 20 Complete|");
  manager.TrackKills(3);
  EXPECT_EQ(Sent(), "Kills: 1|Kills: 3|");
  manager.TrackKills(550);
  EXPECT_THAT(Sent(), testing::EndsWith("|Kills: 500|"));
  // 550 kills still end with the event for 500. The next call, with 551, sends the closing event.
  manager.TrackKills(551);
  EXPECT_EQ(Sent(), "Kills: Over 500 Kills|");
  manager.TrackPlayerLevel(99);
  EXPECT_THAT(Sent(), testing::EndsWith("|Player level: 90|"));
  manager.TrackPlayerLevel(100);
  EXPECT_EQ(Sent(), "Player level: 100|");
}

TEST_F(AnalyticsTest, EndingTheGameDuringAMatchIsReportedAtTheNextStart) {
  AnalyticsManager::Init();
  EXPECT_EQ(Sent(), "First Launch|");
  manager.TrackIPDeployed();  // nobody is signed in
  manager.TrackBattleStart(1);
  EXPECT_EQ(Sent(), "Deploy: 1|");
  // Each round is a restart. The first finds the match that was never finished and reports it, and
  // the second has nothing left to report.
  for (const char* expected : {"Churn: 1|", ""}) {
    DestroyNow(&AnalyticsManager::Instance()->Owner());
    AnalyticsManager::Init();
    EXPECT_EQ(Sent(), expected);
  }
  // One launch before the loop and two in it. The fixture's reference was bound before the
  // restarts, so the current instance is asked for.
  EXPECT_EQ(AnalyticsManager::Instance()->LaunchCount(), 3);
}

TEST_F(AnalyticsTest, DeploymentsAreReportedWithCharacterAndGun) {
  SignIn();
  Load();
  // The gun's event comes first and the character's events follow. Character_22 also changes the
  // gun's name in the report, and an unknown character adds no events of its own.
  const std::pair<const char*, const char*> cases[] = {
      {"Character_02", "RF 1 Gun|RF 2|RF|IP Deployed|"},
      {"Character_12", "RF 1 Gun|Sundral 10|Sundral|IP Deployed|"},
      {"Character_14", "RF 1 Gun|QGV Corran|QGV|IP Deployed|"},
      {"Character_13", "RF 1 Gun|QGV Corran|QGV|IP Deployed|"},
      {"Character_22", "Brannoc 1 Gun|QGV Brannoc|QGV|IP Deployed|"},
      {"Character_x", "RF 1 Gun|IP Deployed|"},
  };
  for (const auto& [character, events] : cases) {
    Wear(character);
    manager.TrackGunDeployed();
    manager.TrackIPDeployed();
    EXPECT_EQ(Sent(), events) << character;
  }
  // Both Character_14 and Character_13 sent the Corran event, yet the count is 1.
  EXPECT_EQ(manager.LaunchCorranCount(), 1);  // counted once per match
  // The look is still the unknown character of the last case, so the second event comes from the
  // melee weapon alone.
  Profile()->Loadouts[Profile()->CurrentLoadout]->Melee = 26;
  manager.TrackGunDeployed();
  EXPECT_EQ(Sent(), "RF 1 Gun|Corran 2 Chainsaw|");
}

TEST_F(AnalyticsTest, SkinsAreReportedByTheirEnglishNames) {
  SignIn();
  Load();
  struct Case {
    const char* skin;
    SkinActionType action;
    bool isCrate;
    const char* events;
  };
  // A crate only changes the wording of an unlock. The entry skin_a is in the catalogue and still
  // sends nothing, just like an unknown id.
  const Case cases[] = {
      {kGunSkin, SkinActionType::Unlock, true, "Blaze of glory Unlock via WCrate |Skin Unlock via WCrate |"},
      {kGunSkin, SkinActionType::Unlock, false, "Blaze of glory Gun Unlock|Skin Unlock|"},
      {kGunSkin, SkinActionType::Tap, false, "Blaze of glory Gun|Skin Tap|"},
      {kBodySkin, SkinActionType::Apply, false, " Armor Apply|Skin Apply|"},
      {kBodySkin, SkinActionType::Tab, false, "Armor Skin|"},
      {"skin_a", SkinActionType::Tap, false, ""},
      {"unknown", SkinActionType::Tap, false, ""},
  };
  for (const Case& one : cases) {
    manager.TrackActionSkin(one.skin, one.action, one.isCrate);
    EXPECT_EQ(Sent(), one.events);
  }
}

TEST_F(AnalyticsTest, ArmourIsReportedWithItsSlotAndLevel) {
  // The order of the cases matters, because a repeated value is silent. Kestrun's Armor3 is
  // reported as 2 and Sundral's Armor2 also counts as 2, while CorranArmor4 keeps its 4.
  const std::pair<const char*, const char*> cases[] = {
      {"Kestrun::BodyArmor::Armor3", "Armor: BodyArmor 2|"},
      {"Sundral::BodyArmor::Armor2", ""},  // the same value as before
      {"QGV::LegsArmor::CorranArmor4", "Armor: LegsArmor 4 Corran|"},
      {"QGV::LegsArmor::Corran", ""},
      {"LegsArmor::Armor4", ""},
  };
  for (const auto& [armour, events] : cases) {
    manager.TrackArmor(armour);
    EXPECT_EQ(Sent(), events) << armour;
  }
}

TEST_F(AnalyticsTest, TheFrameRateIsReportedOnce) {
  Time::SetScale(0);
  manager.TrackBattleStart(1);
  Play(31);
  EXPECT_EQ(Sent(), "Deploy: 1|");  // the frame rate isn't measured while time stands still
  Time::SetScale(1);
  manager.TrackBattleStart(1);
  Play(2);
  // Starting again two seconds into a measurement must still lead to a single report.
  manager.TrackBattleStart(1);
  Play(31);
  // The pattern has to match the whole text, so it also proves that "Deploy: 1" isn't sent a
  // second time.
  EXPECT_THAT(Sent(), testing::MatchesRegex("Average FPS [45][0-9]\\|"));
  manager.TrackBattleStart(1);
  Play(31);
  EXPECT_EQ(Sent(), "");
}

TEST_F(AnalyticsTest, LossesInARowStartAfterTheFirstLoss) {
  manager.TrackWins(1);
  manager.TrackLose();
  EXPECT_EQ(manager.LosesInRowCount(), 0);
  manager.TrackLose();
  EXPECT_EQ(manager.LosesInRowCount(), 1);
  manager.TrackWins(2);
  EXPECT_EQ(manager.LosesInRowCount(), 0);
}

}
