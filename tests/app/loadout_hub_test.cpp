// The equipment's first page, in the menu of a signed-in player.
#include "game/menu/loadout/loadout_hub.h"

#include "engine/ui/text.h"
#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/loadout/loadout_tile.h"
#include "tests/app/on_page.h"

namespace {

// Changes the profile of a signed-in player and checks what the equipment page makes of it: the
// loadout worn, the warning about supplies and the markers on the primary weapon's tile. The tests
// write into Profile() directly, so they mostly call Reopen() before they read the tiles.
constexpr int kRanger = 1;

class LoadoutHubTest : public OnPage {
 protected:
  LoadoutHubTest() : OnPage("Equipment") {}
  // Switches the page off for one frame and on again, so that it shows what was changed in the
  // profile meanwhile.
  static void Reopen() {
    SceneObject& page = Find<EquipmentLoadoutController>()->Owner();
    page.SetActive(false);
    PlayFrame();
    page.SetActive(true);
    Play(0.1f);
  }
  // Of the primary weapon's tile.
  static std::string Shown() {
    // Names come in the order of the list, each with a space behind it, as in "Ready News ". No
    // marker gives an empty string.
    std::string shown;
    for (const char* name : {"Own", "Ready", "Upgrading", "OnTrial", "News"}) {
      if (FindByName("PrimaryWeapon")->FindChild(name)->Active()) shown += std::string(name) + " ";
    }
    return shown;
  }
};

TEST_F(LoadoutHubTest, AnotherUniverseIsWornAtOnceAndKept) {
  const std::string before = FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text;
  Tap(*FindByName("SUNDRAL"));
  EXPECT_EQ(Profile().CurrentLoadout, 1);
  Play(1);
  EXPECT_NE(FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text, before);
  Reload();
  EXPECT_EQ(Profile().CurrentLoadout, 1);
}

TEST_F(LoadoutHubTest, SuppliesThatHaveRunOutAreMarked) {
  const auto& view = Find<EquipmentLoadoutController>()->View();
  Profile().Progress.MedKits = Profile().Progress.Grenades = 0;
  // One warning serves both supplies. It belongs to the medkitTile, but with 5 med kits and 0
  // grenades it is active below the ammoTile.
  const auto shown = [&](int medkits, int grenades) {
    Profile().Items["MedKit"]->Amount = medkits;
    Profile().Items["Grenade"]->Amount = grenades;
    Reopen();
    return view.medkitTile->warning->Active();
  };
  EXPECT_FALSE(shown(5, 2));
  // The colour while there is enough of both, to compare with once the grenades are gone.
  const Color full = view.ammoTile->amountText->color;
  EXPECT_TRUE(shown(5, 0));
  EXPECT_TRUE(view.medkitTile->warning->IsBelow(view.ammoTile->Owner()));
  EXPECT_EQ(view.medkitTile->amountText->color, full);
  EXPECT_NE(view.ammoTile->amountText->color, full);
  EXPECT_EQ(view.ammoTile->slotsText->text, "1 per life");
}

TEST_F(LoadoutHubTest, ASlotTellsWhatHappensWithItsThing) {
  const double soon = In(600);
  // The cases build on each other, as nothing is reset between them. In the fifth one the score,
  // the trial and the upgrade are all set, and only "Upgrading " may be shown.
  struct {
    const char* name;
    std::function<void(WeaponState&)> change;
    const char* shown;
  } const kCases[]{
      {"nothing", [](auto&) {}, "Own "},
      {"all is there", [](auto& state) { state.MasteryScore = 999; }, "Ready News "},
      {"looked at already", [](auto& state) { state.WaitingForUpgrade = true; }, "Ready "},
      {"on trial", [&](auto& state) { state.TrialTimestamp = soon; }, "OnTrial "},
      {"being raised, too", [&](auto& state) { state.Timestamp = soon; }, "Upgrading "},
      {"in a tournament", [](auto&) { Profile().Tournament.currentTournament = "cup"; }, ""},
  };
  // Kits and parts are there from the start, so it is the score of 999 that turns "Own " into
  // "Ready News ".
  Profile().Progress.WeaponKits = Profile().Progress.Parts = 99;
  for (const auto& one : kCases) {
    one.change(*Profile().WeaponOf(kRanger));
    Reopen();
    EXPECT_EQ(Shown(), one.shown) << one.name;
  }
}

TEST_F(LoadoutHubTest, AnUpgradeEndsBeforeThePlayersEyes) {
  Profile().WeaponOf(kRanger)->Timestamp = In(2);
  Reopen();
  // The page stays open while the time runs out, so it has to notice the end by itself.
  Play(12);
  EXPECT_EQ(Profile().WeaponOf(kRanger)->UpgradeLevel, 1);
  EXPECT_EQ(Shown(), "Own ");
}

}
