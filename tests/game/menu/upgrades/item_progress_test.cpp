// A rifle with two upgrade levels, on trial or being upgraded. The tests advance the clock.
#include "game/menu/upgrades/item_progress.h"

#include "game/framework/console/console.h"
#include "game/menu/equipment/gear.h"
#include "tests/game/account/store_test.h"
#include "tests/support/computers_clock.h"

namespace {

using ItemProgress::Ready;

// The key of the vest among the profile's items. The loadouts name it by the same text.
constexpr const char* kVest = "Kestrun::BodyArmor::Armor2";
const double kNow = 1715938200;  // the time of the test's clock

// Starts each test with a signed-in player whose profile holds the rifle and a vest. The tests set
// timestamps in that profile, let pages check them and look at what has changed.
class ItemProgressTest : public StoreTest {
 protected:
  void SetUp() override {
    SignIn();
    Load();
    Rifle();
    Profile()->Items.Set(kVest, std::make_shared<ItemState>("BodyArmor"));
    // One counter serves both events, so a test that ends an upgrade and a trial expects 2.
    const auto count = [this](const ItemProgress::Id&) { ++ended; };
    ItemProgress::OnUpgradeEnded.Add(count);
    ItemProgress::OnTrialEnded.Add(count);
  }
  // Returns the rifle's state. It becomes invalid when the profile is loaded again.
  static WeaponState& Rifle() {
    // Adds the rifle only if the profile lacks it. As each call looks it up anew, Rifle() can be
    // used again after Load().
    if (!Profile()->WeaponOf(kRifle)) {
      Profile()->Weapons.push_back(std::make_shared<WeaponState>());
      Profile()->Weapons.back()->GunID = kRifle;
    }
    return *Profile()->WeaponOf(kRifle);
  }
  // The second check in a frame finds what the first one has just ended. If an ending were
  // reported twice, the count would show it.
  void Watch(float seconds) {  // checks in every frame, like two pages with a countdown
    for (float passed = 0; passed < seconds; passed += 0.02f, PlayFrame()) {
      ItemProgress::EndWhatIsOver();
      ItemProgress::EndWhatIsOver();
    }
  }
  int ended = 0;
};

// One deviation from a rifle that is ready for its upgrade, with the expected mark.
struct Case {
  const char* name;
  // Changes the state of a built rifle that can be upgraded.
  std::function<void(WeaponState&, GunInitSettings&)> change;
  // The mark if the player may have the rifle, and the mark if its source is still closed to them.
  Ready open, locked;
};
// The test's rifle asks for exactly what the player has: 3 kits, 2 parts and a score of 100. The
// cases that lack something ask for one more, such as 4 kits, or offer one blueprint less, 9
// instead of 10. Levels 2 and -1 have no entry in Upgrade that could be paid for, so they must
// give no mark.
const std::vector<Case> kCases{
    {"as it is", [](auto&, auto&) {}, Ready::ToBeRaised, Ready::ForNothing},
    {"new", [](auto& state, auto&) { state.JustUnlocked = true, state.Timestamp = kNow; }, Ready::ToBeSeen,
     Ready::ToBeSeen},
    {"blueprints there", [](auto& state, auto&) { state.Assembled = false, state.Blueprints = 10; },
     Ready::ToBeBuilt, Ready::ToBeBuilt},
    {"blueprint lacks", [](auto& state, auto&) { state.Assembled = false, state.Blueprints = 9; },
     Ready::ForNothing, Ready::ForNothing},
    {"needs none", [](auto& state, auto& gun) { state.Assembled = false, gun.BlueprintsNeeded = 0; },
     Ready::ToBeRaised, Ready::ForNothing},
    {"being raised", [](auto& state, auto&) { state.Timestamp = kNow; }, Ready::ForNothing,
     Ready::ForNothing},
    {"waits", [](auto& state, auto&) { state.WaitingForUpgrade = true; }, Ready::ForNothing,
     Ready::ForNothing},
    {"last level", [](auto& state, auto&) { state.UpgradeLevel = 2; }, Ready::ForNothing, Ready::ForNothing},
    {"damaged level", [](auto& state, auto&) { state.UpgradeLevel = -1; }, Ready::ForNothing,
     Ready::ForNothing},
    {"kit lacks", [](auto&, auto& gun) { gun.Upgrade[0].WeaponKits = 4; }, Ready::ForNothing,
     Ready::ForNothing},
    {"part lacks", [](auto&, auto& gun) { gun.Upgrade[0].Parts = 3; }, Ready::ForNothing, Ready::ForNothing},
    {"skill lacks", [](auto&, auto& gun) { gun.Upgrade[0].MasteryScore = 101; }, Ready::ForNothing,
     Ready::ForNothing},
};

TEST_F(ItemProgressTest, AnItemIsMarkedForOneReasonAtMost) {
  Profile()->Progress.WeaponKits = 3;
  Profile()->Progress.Parts = 2;
  for (const Case& one : kCases) {
    SCOPED_TRACE(one.name);
    WeaponState state;
    state.Assembled = true;
    state.MasteryScore = 100;
    // A copy, so that a case's changes don't reach the settings that FindItem returns to others.
    GunInitSettings gun = *FindItem<GunInitSettings>(kRifle);
    gun.Upgrade[0].WeaponKits = 3, gun.Upgrade[0].Parts = 2, gun.Upgrade[0].MasteryScore = 100;
    one.change(state, gun);
    EXPECT_EQ(ItemProgress::ReadyFor(gun, state, false), one.open);
    EXPECT_EQ(ItemProgress::ReadyFor(gun, state, true), one.locked);
    // WantsAttention isn't told whether the rifle is locked. It has to find that out from the
    // gun's settings and the profile, and must then agree with ReadyFor.
    EXPECT_EQ(ItemProgress::WantsAttention(gun, state), one.open != Ready::ForNothing);
    // Sets one flag at a time and takes it back, so each source must lock the rifle by itself.
    for (bool* source : {&gun.InPack, &gun.TournamentOnly}) {
      *source = true;  // the player doesn't have this pack or prize
      EXPECT_EQ(ItemProgress::WantsAttention(gun, state), one.locked != Ready::ForNothing);
      *source = false;
    }
  }
}

TEST_F(ItemProgressTest, AnUpgradeEndsOnceHoweverManyPagesShowIt) {
  // The timestamps are the times at which something ends. After 61 seconds both the upgrade, due
  // at 60, and the trial, due at 30, are over, which makes two endings.
  Rifle().Timestamp = kNow + 60;
  Rifle().UpgradeLevel = 1;
  Rifle().MasteryScore = 80;
  Rifle().TrialTimestamp = kNow + 30;
  auto boost = std::make_shared<ItemState>("Boost");
  // This time has passed from the start, but a boost isn't upgraded by it: its level stays 0 and
  // it adds nothing to the count.
  boost->Timestamp = kNow - 5;
  Profile()->Items.Set("BoostDamage", boost);
  Watch(1);
  EXPECT_EQ(ended, 0);
  clock.Advance(61);
  Watch(1);
  EXPECT_EQ(Rifle().UpgradeLevel, 2);
  EXPECT_EQ(Rifle().MasteryScore, 0);
  EXPECT_EQ(ended, 2);
  EXPECT_EQ(Rifle().TrialTimestamp, 0);
  EXPECT_EQ(boost->UpgradeLevel, 0);

  Load();
  EXPECT_EQ(Rifle().UpgradeLevel, 2) << "the new level must be stored";
  // The rifle is at its last level now. Ending an upgrade once more must not lead beyond it.
  Rifle().Timestamp = kNow;
  ItemProgress::EndUpgrade(kRifle);
  EXPECT_EQ(Rifle().UpgradeLevel, 2) << "there is no third level";
}

// The server's clock can be set, too.
TEST_F(ItemProgressTest, NothingEndsBeforeTheServerAgrees) {
  // Fetches the server's time first, so that the game has a known time to count on from.
  Store().GetPlayFabTime();
  Play(0.1f);
  Rifle().Timestamp = kNow + 60;
  ComputersClock computer(clock);
  computer.Advance(61);  // by the time known until now, the upgrade is over
  int answers = 0;
  // Watch(20) checks about a thousand times, twice each. While the server disagrees, the game may
  // ask it for the time only once, not in every frame.
  Store().OnGetTimeChanged.Add([&] { ++answers; });
  Watch(20);
  EXPECT_EQ(ended, 0);
  EXPECT_EQ(answers, 1);
  clock.Advance(61);
  // Both clocks move on, so now the server's time is past the end, too.
  computer.Advance(61);
  Watch(0.1f);
  EXPECT_EQ(ended, 1);
}

TEST_F(ItemProgressTest, AfterATrialThePreviousItemReturnsToEveryLoadout) {
  const auto& loadouts = Profile()->Loadouts;
  loadouts[0]->PrimaryWeaponID = kRifle, loadouts[0]->PreviosPrimaryWeaponID = 1;
  loadouts[1]->Melee = kRifle, loadouts[1]->PreviosMelee = 4;
  // Without a previous weapon there is nothing to go back to, so the rifle stays in this loadout.
  loadouts[2]->PrimaryWeaponID = kRifle;  // the previous weapon isn't known
  for (const int index : {0, 2}) {
    loadouts[index]->ArmorSet.Set("BodyArmor", kVest);
    // The previous set also names other legs. Only the slot that holds the vest may be restored,
    // so the legs must stay as they are.
    loadouts[index]->PreviosArmorSet = {{"BodyArmor", kOwnBody}, {"LegsArmor", "other"}};
  }
  // Two items end their trials, although they are used in five slots. The count is per item, not
  // per slot.
  Rifle().TrialTimestamp = Profile()->Items.Get(kVest)->TrialTimestamp = kNow - 1;
  Watch(1);
  EXPECT_EQ(ended, 2);
  EXPECT_EQ(loadouts[0]->PrimaryWeaponID, 1);
  EXPECT_EQ(loadouts[1]->Melee, 4);
  EXPECT_EQ(loadouts[2]->PrimaryWeaponID, kRifle);
  EXPECT_EQ(loadouts[0]->ArmorSet.Get("BodyArmor"), kOwnBody);
  EXPECT_EQ(loadouts[2]->ArmorSet.Get("BodyArmor"), kOwnBody);
  EXPECT_EQ(loadouts[0]->ArmorSet.Get("LegsArmor"), kOwnLegs);
  // The restored loadouts must have reached the server, not just the profile in memory.
  EXPECT_EQ(Store().UserData().Get("Loadouts"), JsonText(loadouts));
}

TEST_F(ItemProgressTest, ACommandSetsTheLengthOfTrials) {
  // A length of 2 minutes gives an end 120 seconds from now. A length of 0 brings back the usual
  // 60 minutes, so 3600 seconds.
  for (const auto& [command, minutes] : {std::pair{"trial_time 2", 2}, {"trial_time 0", 60}}) {
    Console::Instance()->ExecCMDInputString(command);
    bool isPaid = false;
    ItemProgress::TryForGolds(kRifle, [&](bool paid) { isPaid = paid; });
    Play(0.2f);
    EXPECT_TRUE(isPaid);
    Load();  // reads what was stored
    EXPECT_NEAR(Rifle().TrialTimestamp, kNow + 60 * minutes, 5) << command;
    // Ends the trial so that the next round can buy one again.
    ItemProgress::EndTrial(kRifle);
    Push();
  }
}

TEST_F(ItemProgressTest, GoldsFinishAnUpgradeEvenIfItsTimeRunsOut) {
  std::vector<bool> answers;
  const auto keep = [&](bool isPaid) { answers.push_back(isPaid); };
  Rifle().Timestamp = kNow + 1;
  ItemProgress::UpgradeForGolds(kRifle, keep);
  // The upgrade's time runs out while the payment is under way. Both ways of finishing it meet,
  // but the level may rise only once, from 0 to 1, and the payer still gets a positive answer.
  clock.Advance(2);
  ItemProgress::EndWhatIsOver();
  Watch(0.2f);
  EXPECT_EQ(answers, std::vector{true});
  EXPECT_EQ(Rifle().UpgradeLevel, 1);
  EXPECT_EQ(ended, 1);

  // An unknown item must be answered as well, with false, or the caller would wait forever.
  ItemProgress::UpgradeForGolds("what nobody sells", keep);
  Watch(0.2f);
  EXPECT_EQ(answers, (std::vector{true, false}));
  EXPECT_EQ(ended, 1);
}

}
