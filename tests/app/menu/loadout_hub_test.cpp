// The first equipment page, in the menu of a signed-in player.
#include "game/menu/loadout/loadout_hub.h"

#include "engine/ui/text.h"
#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/tournament/game_on_manager.h"
#include "tests/app/menu/on_page.h"

namespace {

// The weapon in the primary slot. Tests change its state in the profile and read the result from
// that tile.
constexpr int kRanger = 1;

class LoadoutHubTest : public OnPage {
 protected:
  LoadoutHubTest() : OnPage("Equipment") {}
  // For tests that change the profile directly: the page is closed for a frame and opened again,
  // so that it shows the new values.
  static void Reopen() {
    SceneObject& page = Find<EquipmentLoadoutController>()->Owner();
    page.SetActive(false);
    PlayFrame();
    page.SetActive(true);
    Play(0.1f);
  }
  // Returns the state that the tile of the primary weapon shows.
  static std::string Shown() {
    // Joins the names of the active marks in the order of the list, each followed by a space, such
    // as "Ready News ". Without any mark the result is empty.
    std::string shown;
    for (const char* name : {"Own", "Ready", "Upgrading", "OnTrial", "News"}) {
      if (FindByName("PrimaryWeapon")->FindChild(name)->Active()) shown += std::string(name) + " ";
    }
    return shown;
  }
};

TEST_F(LoadoutHubTest, ChoosingAnotherUniverseAppliesImmediatelyAndIsSaved) {
  const std::string before = FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text;
  Tap(*FindByName("SUNDRAL"));
  EXPECT_EQ(Profile().CurrentLoadout, 1);
  Play(1);
  EXPECT_NE(FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text, before);
  // The choice must come back from what was saved, not only from memory.
  Reload();
  EXPECT_EQ(Profile().CurrentLoadout, 1);
}

TEST_F(LoadoutHubTest, TheOpenPageReturnsToATournamentsUniverseOnceThatIsKnown) {
  const std::string before = FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text;
  // The tournament is set while its details are still unknown. They arrive with the event below,
  // and the open page has to react to that without being reopened.
  Profile().Tournament.currentTournament = "cup";
  auto cup = std::make_shared<GameOnManager::TournamentInfo>();
  // Only universe 1 is unlocked, so the page must switch to it and offer no choice.
  cup->metadata.emplace().unlockedUniverses = {1};
  GameOnManager::CurrentTournamentInfo = cup;
  Find<GameOnManager>()->OnTournamentInfoUpdated.Raise(cup);
  Play(1);
  EXPECT_EQ(Profile().CurrentLoadout, 1);
  EXPECT_FALSE(FindByName("SUNDRAL")) << "there is nothing to choose from";
  EXPECT_NE(FindByName("PrimaryWeapon")->FindChild("Name")->Get<Text>()->text, before);
}

TEST_F(LoadoutHubTest, MissingSuppliesAreMarked) {
  const auto& view = Find<EquipmentLoadoutController>()->View();
  Profile().Progress.MedKits = Profile().Progress.Grenades = 0;
  Color full;
  // The first pair must have some of both, because it provides the normal colour with which all
  // pairs are compared.
  for (const auto& [medkits, grenades] : {std::pair{5, 2}, {5, 0}, {0, 2}, {0, 0}}) {
    Profile().Items["MedKit"]->Amount = medkits;
    Profile().Items["Grenade"]->Amount = grenades;
    Reopen();
    if (medkits > 0 && grenades > 0) full = view.ammoTile->amountText->color;
    // The colour of the grenades serves as the reference for both tiles, so they must share the
    // same normal colour.
    for (const auto& [tile, amount] : {std::pair{view.medkitTile, medkits}, {view.ammoTile, grenades}}) {
      EXPECT_EQ(tile->warning->Active(), amount == 0) << medkits << ", " << grenades;
      EXPECT_EQ(tile->amountText->color == full, amount > 0) << medkits << ", " << grenades;
    }
  }
  EXPECT_EQ(view.ammoTile->slotsText->text, "1 per life");
}

TEST_F(LoadoutHubTest, ASlotShowsTheStateOfItsItem) {
  const double soon = In(600);
  // The changes add up, because each case gets the same weapon state; their order matters. The
  // score of 999 is still there when the trial begins, yet "OnTrial" replaces "Ready", and the
  // running upgrade then replaces "OnTrial". In the tournament none of the marks is left, although
  // all earlier changes still apply.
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
  // Kits and parts are plentiful from the start, so in the first case only the missing score keeps
  // the weapon from being "Ready".
  Profile().Progress.WeaponKits = Profile().Progress.Parts = 99;
  for (const auto& one : kCases) {
    one.change(*Profile().WeaponOf(kRanger));
    Reopen();
    EXPECT_EQ(Shown(), one.shown) << one.name;
  }
}

TEST_F(LoadoutHubTest, ABoughtBoostShowsItsRemainingTime) {
  const DateTime end = clock.Utc() + TimeSpan::FromHours(2);
  // Only a boost for experience is in the inventory, so the tile for damage must not show a
  // remaining time.
  Own::Store().SetUserInventory({{"com.orvanta.inc.kestrunshooter.doublexp01", "1", "Boost", end}});
  Reopen();
  EXPECT_TRUE(FindByName("Experience")->FindChild("Left")->Active());
  EXPECT_FALSE(FindByName("Damage")->FindChild("Left")->Active());
}

TEST_F(LoadoutHubTest, AnUpgradeCanEndWhileThePageIsOpen) {
  Profile().WeaponOf(kRanger)->Timestamp = In(2);
  Reopen();
  // The upgrade is due long before these 12 seconds are over. The page isn't reopened in between,
  // so it has to notice the end by itself, raise the level to 1 and drop the "Upgrading" mark.
  Play(12);
  EXPECT_EQ(Profile().WeaponOf(kRanger)->UpgradeLevel, 1);
  EXPECT_EQ(Shown(), "Own ");
}

}
