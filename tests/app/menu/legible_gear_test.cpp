// All texts of the equipment pages and popups can be read in every language.
#include "game/account/catalogue/find_item.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/toggle_button.h"
#include "tests/app/menu/legible.h"

namespace {

// The same id finds both the player's state of this weapon and its settings in the catalogue.
constexpr int kLongbarrel = 16;

class LegibleGearTest : public LegibleTest {
 protected:
  LegibleGearTest() { Profile().Progress.CurrentLevel = 9; }  // some items are still locked at this level
  // Hides the ReadPage of the base class, which goes through tabs. These pages have rows that
  // unfold instead, so the page is read again after each toggle. Repeated findings do no harm,
  // because faults is a set.
  void ReadPage(SceneObject& page) {
    page.SetActive(true);
    Play(0.1f);
    Read(page);
    for (const EquipmentItem* row : page.GetAllBelow<EquipmentItem>()) {
      row->Get<ToggleButton>()->Toggle();
      for (int frame = 0; frame < 2; ++frame) PlayFrame();  // until the layout has been updated
      Read(page);
    }
    page.SetActive(false);
  }
};

TEST_P(LegibleGearTest, EverythingCanBeRead) {
  Page("Home").SetActive(false);
  for (std::size_t universe = 0; universe < Profile().Loadouts.size(); ++universe) {
    // Set before the pages open, so that each of them is read once with the equipment of every
    // loadout.
    Profile().CurrentLoadout = static_cast<int>(universe);
    for (const char* page : {"Equipment", "Weapons", "Blades", "Chest", "Legs", "Looks"})
      ReadPage(Page(page));
  }
  ReadPopup<PopupGetMoreMedikitsView>([](auto&) {});
  ReadPopup<PopupGetMoreExperienceView>([](auto&) {});
  ReadPopup<PopupItemAssembledView>([](auto& popup) {
    popup.UpdateFor(*Profile().WeaponOf(kLongbarrel), *FindItem<GunInitSettings>(kLongbarrel));
  });
  // Checked once at the end, so that one failure lists all illegible texts of this language.
  EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Languages, LegibleGearTest, kLanguages);

}
