// A player presses buttons at random in the menu.
#include "engine/base/random.h"
#include "engine/ui/button.h"
#include "engine/ui/pointer.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/own.h"
#include "tests/app/menu/on_page.h"

namespace {

class MenuPressesTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  MenuPressesTest() : OnPage(std::string(GetParam()) + "/Rich") {}
  static std::set<int> Carried() {
    std::set<int> guns;
    for (const auto& loadout : Profile().Loadouts) guns.insert({loadout->PrimaryWeaponID, loadout->Melee});
    return guns;
  }
  // Returns a gun that the player carries but has neither built nor tried.
  static std::string NotHis(const std::set<int>& atFirst) {
    for (const int gun : Carried()) {
      const auto item = FindItem<GunInitSettings>(gun);
      const auto state = Profile().WeaponOf(gun);
      if (!item || !state) return "an unknown gun";
      const bool isHis = item->BlueprintsNeeded == 0 || state->Assembled || state->TrialTimestamp > 0;
      if (!isHis && !atFirst.contains(gun)) return item->GunName;
    }
    return "";
  }
  // Returns the buttons that can be pressed. Leaves out those that start matches or other programs, or quit
  // the game.
  static std::vector<Ref<Button>> Buttons() {
    const std::set<std::string> leading{"btnBattle", "btnStart", "btnTutor",
                                        "btnMail",   "btnTerms", "btnQuit"};
    std::vector<Ref<Button>> found;
    for (Button* button : FindAll<Button>()) {
      const bool isSeen = Pointer::ControlAt(ScreenRectOf(button->Owner()).Centre()) == &button->Owner();
      if (button->interactable && isSeen && !leading.contains(button->Owner().name))
        found.emplace_back(button);
    }
    return found;
  }
};

TEST_P(MenuPressesTest, RandomPressesBreakNothingAndKeepLoadoutsValid) {
  const std::set<int> atFirst = Carried();
  for (int press = 0; press < 120; ++press) {
    const auto buttons = Buttons();
    if (buttons.empty()) {
      Play(1);
      PopupManager::Instance()->CloseAllPopups();
      continue;
    }
    Tap(Random::Shared().Pick(buttons));
    Play(press % 10 ? 0.06f : 0.6f);  // some answers arrive between two presses, others later
  }
  Play(3);
  EXPECT_EQ(NotHis(atFirst), "");
  const auto profile = Own::Profile();
  ASSERT_TRUE(profile);
  for (const char* money : {"GD", "CS"}) EXPECT_GE(profile->Currency->Get(money), 0);
}

INSTANTIATE_TEST_SUITE_P(Pages, MenuPressesTest,
                         testing::Values("Home", "Equipment", "Weapons", "Chest", "Looks", "Store", "Shop",
                                         "Profile", "Friends", "Leagues", "Squad", "OwnGame"));

}
