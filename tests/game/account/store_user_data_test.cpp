// The profile: new accounts, repairs, saving, and the tutorial.
#include "engine/scene/find.h"
#include "engine/storage/settings.h"
#include "tests/game/account/store_test.h"

namespace {

using Progress = PlayerSettingsData::PlayerProgress;
using Loadouts = std::vector<PlayerSettingsData::LoadoutData>;
using Items = OrderedMap<std::string, ItemState>;

class StoreUserDataTest : public StoreTest {
 protected:
  // Sends an empty write and reads the running count from its answer. After one real write the
  // answer is 2, so this returns 1. The empty write itself is counted too, so a second call in the
  // same test would return one more.
  int Writes() {  // the number of writes so far, without this one
    return OtherDevice()
               .Ask("WriteUserData", {{"texts", Json::object()}, {"keysToRemove", Json::array()}})
               .result.get<int>() -
           1;
  }
  // A key that isn't stored gives "", which lets the tests check for removed keys without a
  // separate lookup.
  std::string StoredText(const std::string& key) {
    return OtherDevice().Everything()["userData"].value(key, "");
  }
};

TEST_F(StoreUserDataTest, ANewAccountIsWrittenOnceWithSevenKeys) {
  SignIn();
  Load();
  EXPECT_EQ(Writes(), 1);
  std::vector<std::string> written;
  for (const auto& [key, text] : Store().UserData()) {
    written.push_back(key);
    EXPECT_EQ(StoredText(key), text);
  }
  // Checks the order as well as the names, so an additional key or a different order fails, too.
  EXPECT_THAT(written, testing::ElementsAre("Progress", "CurrentLoadout", "Loadouts", "Slots", "Weapons",
                                            "Items", "Tournament"));
  EXPECT_EQ(StoredText("CurrentLoadout"), "1");
  EXPECT_EQ(Profile()->Currency->Get("GD"), 1000);
}

TEST_F(StoreUserDataTest, LoadingAgainUpdatesTheSameRecord) {
  SignIn();
  Load();
  const auto profile = Profile();
  profile->Progress.Experience = 500;
  // Changed in memory without a commit, so the stored value is still 1. The 2 expected below can
  // only come from keeping the selection.
  profile->CurrentLoadout = 2;
  Store().CommitUserData("Progress", JsonText(profile->Progress));
  Push();
  // Spoils the value in memory without committing it, so the 500 expected below must have come
  // from the answer.
  profile->Progress.Experience = 0;
  bool isLoaded = false;
  Store().GetCombinedInfo([&](bool success) { isLoaded = success; });
  PlayFrame();
  EXPECT_TRUE(isLoaded);
  // Compares the pointers: loading again fills the existing record, so code that holds on to the
  // profile sees the new values.
  EXPECT_EQ(Profile(), profile);
  EXPECT_EQ(profile->Currency, Store().UserVirtualCurrency());
  EXPECT_EQ(profile->Progress.Experience, 500);
  EXPECT_EQ(profile->CurrentLoadout, 2);  // the loadout selected in this session stays selected
}

TEST_F(StoreUserDataTest, EverythingIsLoadedAgainAtTheNextStart) {
  SignIn();
  Load();
  Store().PurchasePlayFabItem("skin_a", "GD", 40);
  Profile()->Progress.Experience = 500;
  Profile()->Weapons.front()->KillsNumber = 7;
  Store().CommitUserData("Progress", JsonText(Profile()->Progress));
  Store().CommitUserData("Weapons", JsonText(Profile()->Weapons));
  Push();
  Load();
  EXPECT_EQ(Profile()->Info.LastDeviceModel, "")
      << "the device's model must not be stored before the player has agreed";
  Settings::SetInt("RookfallGDPRIsRead", 1);
  Profile()->Info.LastDeviceModel = "Desktop";  // the next load would set this, too
  const std::string before = JsonText(*Profile());

  // Removes the manager and replaces the client, so neither the profile nor the session stays in
  // memory. The assertion below confirms it, and everything compared afterwards must have come
  // from the backend.
  Destroy(&PlayFabManager::Instance()->Owner());
  PlayFrame();
  BackendClient::SetShared(std::make_unique<BackendClient>(server));
  ASSERT_FALSE(Profile());
  SignIn();
  Load();
  EXPECT_EQ(JsonText(*Profile()), before);
  EXPECT_TRUE(Store().HasItemInInventoty("skin_a"));
}

TEST_F(StoreUserDataTest, UnknownKeysAreRemovedWhenLoading) {
  SignIn();
  Load();
  // Stored behind the game's back, because the game itself has no such key. The next load must
  // drop it both from the backend and from its own copy.
  StoreText("Old", "1");
  Load();
  EXPECT_EQ(StoredText("Old"), "");
  EXPECT_FALSE(Store().UserData().Contains("Old"));
}

TEST_F(StoreUserDataTest, ADamagedPartDoesntAffectOthers) {
  SignIn();
  Load();
  Profile()->Progress.Experience = 500;
  Profile()->Weapons.front()->KillsNumber = 7;
  Store().CommitUserData("Progress", JsonText(Profile()->Progress));
  Store().CommitUserData("Weapons", JsonText(Profile()->Weapons));
  Push();
  // Each text is broken in another way: a string instead of a number, JSON that is cut off, an
  // array instead of an object, null, a field of the wrong type, and no JSON at all. Progress and
  // Weapons stay intact.
  const std::pair<const char*, const char*> damages[] = {
      {"CurrentLoadout", "\"two\""},       {"Loadouts", "[{"}, {"Items", "[1]"}, {"Slots", "null"},
      {"Tournament", "{\"dateEnd\": []}"}, {"Info", "oops"}};
  for (const auto& [key, text] : damages) StoreText(key, text);
  Load();
  EXPECT_EQ(Profile()->Progress.Experience, 500);
  EXPECT_EQ(Profile()->Weapons.front()->KillsNumber, 7);
  // From here on, the values are those of the initial profile, which fills in for the parts that
  // couldn't be read: loadout 1, three loadouts, the first body armour and one MedKit slot.
  EXPECT_EQ(Profile()->CurrentLoadout, 1);
  EXPECT_EQ(Profile()->Loadouts.size(), 3u);
  EXPECT_TRUE(Profile()->Items.Contains(kOwnBody));
  EXPECT_EQ(Profile()->Slots.Get("MedKit"), 1);
  Push();
  // The damaged texts are kept, so that someone can repair them.
  for (const auto& [key, text] : damages) EXPECT_EQ(StoredText(key), text) << key;
}

TEST_F(StoreUserDataTest, AnInvalidCurrentLoadoutIsReplaced) {
  SignIn();
  Load();
  // The index is moved to the nearest valid one. With three loadouts the range is 0 to 2, so 99
  // becomes 2 and -1 becomes 0.
  for (const auto& [stored, taken] : {std::pair("99", 2), std::pair("-1", 0)}) {
    StoreText("CurrentLoadout", stored);
    Load();
    EXPECT_EQ(Profile()->CurrentLoadout, taken);
  }
}

TEST_F(StoreUserDataTest, LockedLoadoutsAreReplacedWithTheirArmour) {
  SignIn();
  Load();
  // Five loadouts, of which 2 and 4 are locked. The initial profile has one at index 2 to take
  // over, with weapon 1, but none at index 4, so that one stays locked.
  Loadouts stored(5);
  stored[2].Unlocked = stored[4].Unlocked = false;
  StoreText("Loadouts", JsonText(stored));
  // Without any items, the armour expected below can only have been added together with the
  // loadout that wears it.
  StoreText("Items", "{}");
  Load();
  ASSERT_EQ(Profile()->Loadouts.size(), 5u);
  EXPECT_EQ(Profile()->Loadouts[2]->PrimaryWeaponID, kOwnGun);
  EXPECT_FALSE(Profile()->Loadouts[4]->Unlocked);  // the initial profile has only four loadouts
  EXPECT_EQ(Profile()->Items.Get(kOwnBody)->Type, "BodyArmor");
  EXPECT_EQ(Profile()->Items.Get(kOwnLegs)->Type, "LegsArmor");
  EXPECT_EQ(StoredText("Items"), "{}");  // changes are stored with the next push
  Push();
  EXPECT_EQ(OtherDevice().Stored<Items>("Items").Size(), 2u);
}

TEST_F(StoreUserDataTest, OldAccountsGetNewlyAddedWeapons) {
  SignIn();
  Load();
  // An empty list is readable, so this isn't a damaged part: the account simply lacks a weapon
  // that the initial profile contains.
  StoreText("Weapons", "[]");
  Load();
  EXPECT_TRUE(Profile()->WeaponOf(kOwnGun));
  bool isLoaded = false;
  Store().GetSomeUserDataValues([&isLoaded] { isLoaded = true; });
  Play(3);
  EXPECT_TRUE(isLoaded && Profile()->WeaponOf(kOwnGun))
      << "the weapon must still be there after loading the data that a purchase changes";
}

TEST_F(StoreUserDataTest, LostItemsLeaveTheLoadoutsExceptInTournaments) {
  constexpr const char* kLostBody = "Kestrun::BodyArmor::Armor2";
  SignIn();
  Load();
  Loadouts stored(1);
  // The player owns neither the rifle nor this body armour. In the format string below, doubled
  // braces stand for single ones, and {0} becomes the armour's name.
  stored[0].PrimaryWeaponID = kRifle;
  stored[0].ArmorSet = {{"BodyArmor", kLostBody}, {"LegsArmor", kOwnLegs}};
  stored[0].CustomizationSet = Format(R"({{"ActiveItems": ["Character_01", "{0}", "hat"]}})", kLostBody);
  StoreText("Loadouts", JsonText(stored));

  PlayerSettingsData::TournamentData tournament;
  // While a tournament is running, its loadout may contain things the player doesn't own, so the
  // rifle must stay. Storing "{}" further down ends that exception.
  tournament.currentTournament = "summer";
  StoreText("Tournament", JsonText(tournament));
  Load();
  EXPECT_EQ(Profile()->Loadouts[0]->PrimaryWeaponID, kRifle);

  StoreText("Tournament", "{}");
  Load();
  const auto& mended = *Profile()->Loadouts[0];
  EXPECT_EQ(mended.PrimaryWeaponID, kOwnGun);
  EXPECT_EQ(mended.ArmorSet.Get("BodyArmor"), kOwnBody);
  // The lost armour is gone, the other entries keep their order, and the owned body and leg armour
  // are added at the end, because the list contained neither.
  EXPECT_EQ(Json::parse(mended.CustomizationSet)["ActiveItems"],
            Json({"Character_01", "hat", kOwnBody, kOwnLegs}));

  Load();  // stores the changes before the test overwrites them
  StoreText("Loadouts", JsonText(stored));
  std::vector<WeaponState> weapons(1);  // the rifle is on trial
  weapons[0].GunID = kRifle;
  weapons[0].TrialTimestamp = 1;
  StoreText("Weapons", JsonText(weapons));
  Load();
  EXPECT_EQ(Profile()->Loadouts[0]->PrimaryWeaponID, kRifle);
}

TEST_F(StoreUserDataTest, AnExpiredTournamentEnds) {
  SignIn();
  Load();
  PlayerSettingsData::TournamentData tournament;
  tournament.currentTournament = "summer";
  // In milliseconds: the current second plus 60, times 1000. Advancing the clock by 60 seconds
  // below therefore reaches the end of the tournament.
  tournament.dateEnd = (clock.Utc().UnixSeconds() + 60) * 1000;
  tournament.careerLoadout = 1;
  StoreText("Tournament", JsonText(tournament));
  OtherDevice().Script("tnm_matchEnded", {{"score", 10}, {"kills", 1}, {"deaths", 1}, {"victory", true}});
  Load();
  EXPECT_EQ(Profile()->Tournament.currentTournament, "summer");
  EXPECT_EQ(Store().Statistics().Get("TNM_NumOfWins"), 1);
  Profile()->CurrentLoadout = 2;  // the loadout for the tournament
  clock.Advance(60);
  Store().GetCombinedInfo([](bool) {});  // like after a match
  PlayFrame();
  // Ending the tournament selects careerLoadout again, which is 1, in place of the 2 chosen for
  // the tournament. The next load then shows its name moved to lastTournament and its statistics
  // back at 0.
  EXPECT_EQ(Profile()->CurrentLoadout, 1);
  Load();
  EXPECT_EQ(Profile()->Tournament.currentTournament, "");
  EXPECT_EQ(Profile()->Tournament.lastTournament, "summer");
  EXPECT_EQ(Store().Statistics().Get("TNM_NumOfWins"), 0);
  EXPECT_EQ(OtherDevice().Statistic("TNM_NumOfWins"), 0);
}

TEST_F(StoreUserDataTest, GrantsBetweenLoadingAndPushingAreKept) {
  SignIn();
  Load();
  const int medKits = Profile()->Progress.MedKits;
  // The other device buys after this game has loaded, so the Progress that is committed below
  // doesn't know about the purchase. Storing that text unchanged would take the purchase away
  // again.
  EXPECT_EQ(OtherDevice().Result("buyConsumablesPack", {{"type", "MedKit"}, {"slot", false}}), 1);
  const auto granted = OtherDevice().Stored<Progress>("Progress");
  const auto grantedItems = OtherDevice().Stored<Items>("Items");
  Profile()->Progress.Experience = 500;
  Store().CommitUserData("Progress", JsonText(Profile()->Progress));
  Push();
  const auto stored = OtherDevice().Stored<Progress>("Progress");
  EXPECT_EQ(stored.Experience, 500);
  EXPECT_EQ(stored.MedKits, granted.MedKits);
  EXPECT_EQ(OtherDevice().Stored<Items>("Items").Get("MedKit").Amount, grantedItems.Get("MedKit").Amount);
  // Adds both places where MedKits are counted, so the check holds whether the purchase went into
  // Progress or into Items.
  EXPECT_GT(stored.MedKits + grantedItems.Get("MedKit").Amount, medKits);
}

TEST_F(StoreUserDataTest, LoadingDuringAMatchKeepsItsKills) {
  SignIn();
  Load();
  const auto gun = [] { return Profile()->WeaponOf(kOwnGun); };
  Store().CommitUserData("Weapons", JsonText(Profile()->Weapons));
  Push();
  // Both ways of loading must add up the kills from both sides. In each round the other device
  // stores 1 more and this match has 5 more that aren't stored, so the count grows by 6: from 0 to
  // 6, then to 12. Blueprints grow by 1, since only the other device changes them.
  for (const bool isPurchase : {true, false}) {
    auto stored = OtherDevice().Stored<std::vector<WeaponState>>("Weapons");
    // Changed on another device.
    for (WeaponState& weapon : stored) ++weapon.Blueprints, ++weapon.KillsNumber;
    StoreText("Weapons", JsonText(stored));
    const int blueprints = gun()->Blueprints, kills = gun()->KillsNumber;
    gun()->KillsNumber += 5;
    isPurchase ? Store().GetSomeUserDataValues() : Store().GetCombinedInfo();
    Play(0.5f);
    EXPECT_EQ(gun()->KillsNumber, kills + 6);
    EXPECT_EQ(gun()->Blueprints, blueprints + 1);
  }
  Store().CommitUserData("Weapons", JsonText(Profile()->Weapons));  // like at the end of a match
  Push();
  Load();
  EXPECT_EQ(gun()->KillsNumber, 12);
}

TEST_F(StoreUserDataTest, ChangesMadeDuringALoadAreKept) {
  SignIn();
  Load();
  int loads = 0;
  const auto load = [&](bool isWhole) {
    const auto loaded = [&loads] { ++loads; };
    isWhole ? Store().GetCombinedInfo([loaded](bool) { loaded(); }) : Store().GetSomeUserDataValues(loaded);
  };
  for (const bool isWhole : {true, false}) {
    // The request leaves before the experience changes, so its answer carries the older value.
    // That answer must not undo the change: two rounds of 100 give 200, in memory as well as in
    // the backend.
    load(isWhole);
    Profile()->Progress.Experience += 100;
    Store().CommitUserData("Progress", JsonText(Profile()->Progress));  // not sent yet
    Play(0.2f);
  }
  EXPECT_EQ(Profile()->Progress.Experience, 200);
  EXPECT_EQ(OtherDevice().Stored<Progress>("Progress").Experience, 200);

  load(true);
  // Valid JSON, but an array where Progress has to be an object.
  Store().CommitUserData("Progress", "[]");  // the service rejects this, but the load must still complete
  Play(0.2f);
  EXPECT_EQ(loads, 3);
  // After the rejection, the game's copy must match the stored text again and not keep the "[]".
  EXPECT_EQ(Store().UserData().Get("Progress"), StoredText("Progress"));
}

TEST_F(StoreUserDataTest, TheTutorialProfileIsNeverStored) {
  SignIn();
  Load();
  const auto real = Profile();
  real->Progress.Experience = 500;
  Store().CommitUserData("Progress", JsonText(real->Progress));  // not sent yet
  // Swaps in the tutorial's profile and puts the real one aside in oldPlayerSettings. The
  // experience committed just before must still be sent, and it belongs to the real profile.
  const auto tutorial = Store().LoadDefaultPlayerSettings();
  PlayFrame();
  EXPECT_EQ(Store().oldPlayerSettings, real);
  EXPECT_EQ(OtherDevice().Stored<Progress>("Progress").Experience, 500);

  const Json before = OtherDevice().Everything();
  Store().GetSomeUserDataValues();
  PlayFrame();
  EXPECT_EQ(tutorial->Progress.Experience, 0);  // the late answer belongs to the real profile
  tutorial->Progress.Experience = 1;
  Store().CommitUserData("Progress", JsonText(tutorial->Progress));
  bool isAnswered = false;
  // A push during the tutorial stores nothing, yet it must still be answered, and not during the
  // call, like other requests.
  Store().PushUserData(nullptr, {}, [&] { isAnswered = true; });
  EXPECT_FALSE(isAnswered);
  PlayFrame();
  EXPECT_TRUE(isAnswered);
  Store().SetPlayerSettings(nullptr);  // like when the tutorial's scene ends
  // Pushes once more without the tutorial's profile, which shows that its experience was dropped
  // and not just held back until now.
  Push();
  EXPECT_EQ(OtherDevice().Everything(), before);
  Load();
  EXPECT_EQ(Profile(), real);
  EXPECT_EQ(real->Progress.Experience, 500);
}

TEST_F(StoreUserDataTest, ALateAnswerDoesntEndTheTutorial) {
  SignIn();
  Store().GetCatalogData();
  // The tutorial starts while the first load is still on its way. The profile that arrives must go
  // to oldPlayerSettings and leave the tutorial's in use.
  const auto tutorial = Store().LoadDefaultPlayerSettings();
  Play(0.1f);
  EXPECT_EQ(Profile(), tutorial);
  EXPECT_EQ(Writes(), 1);  // only the one that created the account
  ASSERT_TRUE(Store().oldPlayerSettings);
  EXPECT_NE(Store().oldPlayerSettings, tutorial);
}

}
