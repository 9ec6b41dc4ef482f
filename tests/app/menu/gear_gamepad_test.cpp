// The weapon and looks pages, used with nothing but a gamepad.
#include "game/menu/equipment/customization_page.h"
#include "game/menu/equipment/weapon_page.h"
#include "tests/app/menu/on_page.h"
#include "tests/app/window/with_gamepad.h"

namespace {

constexpr int kLongbarrel = 16;
const std::string kMohawk = "Kestrun::Hair::Hair3";

class GearGamepadTest : public WithGamepad<OnPage> {
 protected:
  // The blueprints are given before any page is opened, so that the rifle can be built right away.
  GearGamepadTest() : WithGamepad("Home/Rich") { Profile().WeaponOf(kLongbarrel)->Blueprints = 99; }
  template <class Row>
  void ChooseRow(const std::function<bool(const Row&)>& isWanted) {
    // Rows are found through the scene, but reached and pressed only with the gamepad, so a row
    // that can't get the focus fails the test. The first check protects the dereference after it.
    // A failed check leaves only this helper, and the test itself goes on.
    const auto rows = FindAll<Row>();
    const auto row = std::ranges::find_if(rows, [&](const Row* one) { return isWanted(*one); });
    ASSERT_NE(row, rows.end());
    ASSERT_TRUE(GoTo((*row)->Owner())) << "the row can't be reached with the gamepad";
    Press(SDL_CONTROLLER_BUTTON_A);
  }
};

TEST_F(GearGamepadTest, CanBuildAndEquipARifleAndBuyAHairstyle) {
  Choose("btnEquipment");
  Choose("PrimaryWeapon");
  Play(0.5f);
  ChooseRow<WeaponItem>([](const auto& row) { return row.DataItem()->GunID == kLongbarrel; });
  Choose("btnBuild");
  Play(1);
  Press(SDL_CONTROLLER_BUTTON_B);
  Choose("btnEquip");
  EXPECT_EQ(Loadout().PrimaryWeaponID, kLongbarrel);
  // Compared by address below, so exactly the last row is meant, whatever weapon it holds. It
  // shows that the whole list can be walked through.
  const auto last = FindAll<WeaponItem>().back();
  ChooseRow<WeaponItem>([&](const auto& row) { return &row == last; });
  EXPECT_EQ(Find<EquipmentWeaponController>()->infoPanel->Shown(), last->DataItem())
      << "the panel must show the last row of the list";

  Press(SDL_CONTROLLER_BUTTON_B);
  Choose("btnCustomization");
  Choose("looks_hair");
  Play(0.5f);
  ChooseRow<CustomizationItem>([](const auto& row) { return row.DataItem->Uid == kMohawk; });
  for (int step = 0; step < 2; ++step) Press(SDL_CONTROLLER_BUTTON_DPAD_RIGHT);  // past the figure
  Choose("btnGetNowCredits");
  Play(1);
  // The set is a single text for the whole look, so the hairstyle only has to occur in it.
  EXPECT_THAT(Loadout().CustomizationSet, testing::HasSubstr(kMohawk));
}

}
