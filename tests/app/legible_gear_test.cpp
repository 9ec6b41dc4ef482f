// Each word of the equipment's pages and popups is large enough to be read, in each language.
#include "engine/ui/text.h"
#include "engine/window/text_layout.h"
#include "game/backend/catalogue/find_item.h"
#include "game/framework/screens/toggle_button.h"
#include "game/framework/services/localization.h"
#include "game/menu/equipment/equipment_list.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "tests/app/on_page.h"

namespace {

constexpr int kLongbarrel = 16;
constexpr float kSmallest = 29.5f;  // units of a screen that is 1080 high

// Runs once for each language. Read gathers whatever is too small in a set, so a text met on
// several visits is listed once and a failure shows the whole list.
class LegibleGearTest : public OnPage, public testing::WithParamInterface<const char*> {
 protected:
  LegibleGearTest() : OnPage("Home/Rich") {
    // Gives the layouts the window's own measure of text, before any page is opened and read.
    Text::SetMeasure(MeasureText);
    Localization::Instance()->ChangeLanguage(GetParam());
    Profile().Progress.CurrentLevel = 9;  // some things stay locked
  }
  static SceneObject& Page(const std::string& name) {
    return *Find<MenuHUDController>()->Owner().FindChild("Pages/" + name);
  }
  // As the window would draw them.
  void Read(const SceneObject& screen) {
    for (const Text* text : screen.GetAllBelow<Text>()) {
      if (text->text.empty()) continue;
      TextLook look;
      look.text = text->text, look.size = text->size, look.rich = text->rich, look.wraps = text->wraps;
      look.area = RectOf(text->Owner()).Size();
      // The size that counts is that of the first glyph after layout, not the one the text asks
      // for.
      const LaidText laid = LayOut(look);
      // A text that yields no glyphs has nothing to read and passes.
      const float size = laid.glyphs.empty() ? kSmallest : laid.glyphs.front().size;
      if (size < kSmallest)
        small.insert(screen.name + ": " + text->text + " (" + std::to_string(RoundToInt(size)) + ")");
    }
  }
  // Reads the page as it opens and again after each row is toggled, since a chosen row can bring
  // up other texts. The page is switched off at the end so that the next one stands alone.
  void ReadPage(SceneObject& page) {
    page.SetActive(true);
    Play(0.1f);
    Read(page);
    for (const EquipmentItem* row : page.GetAllBelow<EquipmentItem>()) {
      row->Get<ToggleButton>()->Toggle();
      for (int frame = 0; frame < 2; ++frame) PlayFrame();  // layouts follow
      Read(page);
    }
    page.SetActive(false);
  }
  // `fill` prepares the popup before it is read. Closing takes time as well, so the second wait
  // keeps it from overlapping with the next.
  template <class Popup>
  void ReadPopup(const std::function<void(Popup&)>& fill) {
    ShowPopup<Popup>(fill);
    Play(0.5f);
    Read(Registered<Popup>().Owner());
    PopupManager::Instance()->CloseAllPopups();
    Play(0.5f);
  }
  std::set<std::string> small;
};

TEST_P(LegibleGearTest, NothingIsSmall) {
  // The fixture has opened Home, which would otherwise stay active behind the pages.
  Page("Home").SetActive(false);
  // Goes through every loadout, as the gear listed on the pages can depend on the current one.
  for (std::size_t universe = 0; universe < Profile().Loadouts.size(); ++universe) {
    Profile().CurrentLoadout = static_cast<int>(universe);
    for (const char* page : {"Equipment", "Weapons", "Blades", "Chest", "Legs", "Looks"})
      ReadPage(Page(page));
  }
  ReadPopup<PopupGetMoreMedikitsView>([](auto&) {});
  ReadPopup<PopupGetMoreExperienceView>([](auto&) {});
  // This popup tells of one particular item, so it must be given a weapon and its settings. The
  // two above are read as they open.
  ReadPopup<PopupItemAssembledView>([](auto& popup) {
    popup.UpdateFor(*Profile().WeaponOf(kLongbarrel), *FindItem<GunInitSettings>(kLongbarrel));
  });
  EXPECT_THAT(small, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Languages, LegibleGearTest,
                         testing::Values("English", "German", "Russian", "Arabic"));

}
