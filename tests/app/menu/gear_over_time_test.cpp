// What happens to weapons and armour when time passes, when pages are opened often, and when the game's
// version changes.
#include "game/account/catalogue/find_item.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/toggle_button.h"
#include "services/backend/client.h"
#include "tests/app/menu/on_page.h"
#include "tests/support/computers_clock.h"

// A weak symbol has a null address when nothing defines it, so the program also links without the
// sanitizer. Its address must be tested before it is called.
extern "C" [[gnu::weak]] std::size_t __sanitizer_get_current_allocated_bytes();

namespace {

constexpr int kRanger = 1, kLongbarrel = 16, kUnknown = 999;
const std::string kJacket = "Kestrun::BodyArmor::Armor1", kVest = "Kestrun::BodyArmor::Armor2";
// "Equipment" must stay first, because the memory test leaves out the first entry.
constexpr std::array kPages{"Equipment", "Weapons", "Blades", "Chest", "Legs", "Looks"};

using GearPagesTest = OnPage;

// Also used for closed pages, which the tests open through it. A wrong name isn't caught here, as
// the result is dereferenced at once.
SceneObject& PageNamed(const std::string& name) {
  return *Find<MenuHUDController>()->Owner().FindChild("Pages/" + name);
}

// --- upgrades and trials that end ---

// The page that is open when the player's upgrades and trials end.
class GearEndsTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  // The parameter is the page on which the test starts. Both events write into the same list, so
  // an end that is reported twice appears twice.
  GearEndsTest() : OnPage(GetParam()) {
    Profile().Progress.CurrentLevel = 30;
    ItemProgress::OnUpgradeEnded.Add([this](const ItemProgress::Id& id) { ended.push_back(NameOf(id)); });
    ItemProgress::OnTrialEnded.Add([this](const ItemProgress::Id& id) { ended.push_back(NameOf(id)); });
  }
  // The id holds a number for weapons and a text for other items, so rifle 16 becomes "16" and a
  // jacket keeps its uid.
  static std::string NameOf(const ItemProgress::Id& id) {
    const int* gun = std::get_if<int>(&id);
    return gun ? std::to_string(*gun) : std::get<std::string>(id);
  }
  // Starts upgrades of the first rifle and jacket, and trials of others in two loadouts.
  void BeginAll() {
    // The upgrades end after 3000 seconds and the trials after 3600, so advancing the clock by
    // 7200 passes them both.
    Profile().WeaponOf(kRanger)->Timestamp = Profile().Items.Get(kJacket)->Timestamp = In(3000);
    Profile().WeaponOf(kLongbarrel)->TrialTimestamp = Profile().Items.Get(kVest)->TrialTimestamp = In(3600);
    // Both loadouts wear the items on trial and remember the others as the previous ones, because
    // the end of a trial has to be handled in loadouts that aren't selected, too.
    for (const int i : {0, 1}) {
      auto& loadout = *Profile().Loadouts[i];
      loadout.CustomizationSet = Profile().Loadouts[0]->CustomizationSet;
      loadout.PrimaryWeaponID = kLongbarrel, loadout.PreviosPrimaryWeaponID = kRanger;
      loadout.ArmorSet.Set("BodyArmor", kVest), loadout.PreviosArmorSet.Set("BodyArmor", kJacket);
    }
    // Until here only the local profile has changed. The progress and the loadouts are sent to the
    // service, so that they survive a reload.
    ItemProgress::Store(kRanger, false);
    ItemProgress::Store(kJacket, false);
    PlayFabManager::Instance()->SetUserData("Loadouts", JsonText(Profile().Loadouts), true);
    Play(0.5f);
  }
  // Level 1 means that each upgrade counted exactly once, and both loadouts must have their
  // previous rifle and jacket back.
  static void ExpectAllOver() {
    EXPECT_EQ(Profile().WeaponOf(kRanger)->UpgradeLevel, 1);
    EXPECT_EQ(Profile().Items.Get(kJacket)->UpgradeLevel, 1);
    for (const int i : {0, 1}) {
      EXPECT_EQ(Profile().Loadouts[i]->PrimaryWeaponID, kRanger);
      EXPECT_EQ(Profile().Loadouts[i]->ArmorSet.Get("BodyArmor"), kJacket);
    }
  }
  std::vector<std::string> ended;
};

TEST_P(GearEndsTest, EachTrialAndUpgradeEndsOnceAndReturnsThePreviousItem) {
  BeginAll();
  clock.Advance(7200);
  Play(10);
  // The order is free, but each of the four ends must be reported exactly once.
  EXPECT_THAT(ended, testing::UnorderedElementsAre("1", "16", kJacket, kVest));
  ExpectAllOver();
  // Checks again with the account from the service, so the results must have been stored and not
  // only shown.
  Reload();
  ExpectAllOver();
}

TEST_P(GearEndsTest, TrialsAndUpgradesEndWhileTheGameIsClosed) {
  BeginAll();
  // An empty scene stands for the closed game: time passes and the account is fetched, but no menu
  // is there to end anything.
  Scenes::Register("Nothing", [] {});
  Scenes::Load("Nothing");
  Play(1);
  clock.Advance(7200);
  Reload();
  EXPECT_THAT(ended, testing::IsEmpty());
  // Opening the menu again has to catch up on everything that ended meanwhile.
  Scenes::Load(std::string("Menu/") + GetParam());
  Play(14);
  EXPECT_THAT(ended, testing::UnorderedElementsAre("1", "16", kJacket, kVest));
  ExpectAllOver();
}

TEST_P(GearEndsTest, SettingTheComputersClockEndsNothing) {
  BeginAll();
  ComputersClock computer(clock);
  computer.SetForward(2);
  // The nearest end is 3000 seconds away, so these ten seconds can't reach it. Something could end
  // only if the game believed the computer's clock.
  Play(10);
  EXPECT_THAT(ended, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Pages, GearEndsTest, testing::Values("Home", "Weapons", "Shop"));

// --- a profile from another version of the game ---

std::string Stored() {
  std::string stored;
  // Joins the stored texts of the three keys as they are, so any change to them is noticed. A
  // failed request leaves the result empty, which the test checks before it compares.
  BackendClient::Shared().ReadUserData(
      {"Weapons", "Items", "Loadouts"},
      [&](const auto& texts) {
        for (const auto& [key, text] : texts) stored += text;
      },
      [](const auto&) {});
  // The answer arrives through a callback that writes into the local text, so time must pass
  // before the function returns.
  WorldTest::Play(0.5f);
  return stored;
}

// Stores a profile with things this game doesn't know: a weapon and an armour without settings,
// upgrade levels above and below the valid range, and a loadout that names the unknown weapon and
// has no armour.
class OddProfileTest : public OnPage {
 protected:
  OddProfileTest() : OnPage("Equipment") {
    auto& profile = Profile();
    profile.Weapons.push_back(std::make_shared<WeaponState>());
    profile.Weapons.back()->GunID = kUnknown;
    profile.WeaponOf(kRanger)->UpgradeLevel = 77;
    profile.WeaponOf(kLongbarrel)->UpgradeLevel = -3;
    profile.Items["Nobody::BodyArmor::Armor9"] = std::make_shared<ItemState>("BodyArmor");
    profile.Items.Get(kJacket)->UpgradeLevel = 77;
    Loadout().PrimaryWeaponID = Loadout().Melee = kUnknown;
    Loadout().ArmorSet = {};
    ItemProgress::Store(kRanger, false);
    ItemProgress::Store(kJacket, false);
    PlayFabManager::Instance()->SetUserData("Loadouts", JsonText(profile.Loadouts), true);
    Play(0.5f);
  }
};

TEST_F(OddProfileTest, EveryPageOpensAndStoresNothing) {
  const std::string before = Stored();
  ASSERT_FALSE(before.empty());
  // The fixture starts on this page; it is closed so that the loop has one page open at a time.
  PageNamed("Equipment").SetActive(false);
  for (const char* page : kPages) {
    SCOPED_TRACE(page);
    PageNamed(page).SetActive(true);
    Play(0.5f);
    // Selecting each row makes the page show the odd items as well, not only list them.
    for (const EquipmentItem* row : PageNamed(page).GetAllBelow<EquipmentItem>()) {
      row->Get<ToggleButton>()->Toggle();
      PlayFrame();
    }
    EXPECT_TRUE(PageNamed(page).GetBelow<ToggleButton>()) << "the page is empty";
    PageNamed(page).SetActive(false);
  }
  // Neither opening nor selecting may write anything, not even corrected values, which would
  // overwrite the progress from the other version.
  EXPECT_EQ(Stored(), before);
}

// --- opening pages many times ---

class VisitsTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  // Not on the first page: its visits are reported, and the waiting reports would be counted, too.
  VisitsTest() : OnPage("OwnGame") {}
  static void Visit(int times) {
    for (int i = 0; i < times; ++i) {
      PageNamed(GetParam()).SetActive(true);
      Play(0.1f);
      PageNamed(GetParam()).SetActive(false);
      Play(0.1f);
    }
  }
};

TEST_P(VisitsTest, LeakNoMemory) {
  if (!__sanitizer_get_current_allocated_bytes)
    GTEST_SKIP() << "needs the address sanitizer, which counts allocated memory";
  // The first visits may fill caches and lists that are kept on purpose, so counting starts only
  // after them.
  Visit(15);
  const std::size_t before = __sanitizer_get_current_allocated_bytes();
  Visit(30);
  // Thirty visits may add 1000 bytes in total, so a leak of just 34 bytes per visit (1020) already
  // fails.
  EXPECT_LE(__sanitizer_get_current_allocated_bytes(), before + 1000);
}

INSTANTIATE_TEST_SUITE_P(Pages, VisitsTest, testing::ValuesIn(kPages.begin() + 1, kPages.end()));

}
