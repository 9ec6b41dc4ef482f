// Every page of the real menu can be closed again, and leaves nothing behind.
#include "engine/time/routine_runner.h"
#include "engine/ui/canvas.h"
#include "engine/ui/place.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/home/home.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/options/options.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shop/shop.h"
#include "tests/app/menu/on_page.h"

namespace {

// Opens the pages of the real menu one after another and checks that the player gets out of each
// of them, that the rows of the options fit on the screen, and that repeated visits leave no
// objects or routines behind. Pages are switched on directly or opened through MenuPages, and left
// through HandleBack, whose first argument decides between one step back and going home. The state
// is read from the objects under "Pages", so the tests see what is really active.
class MenuVisitsTest : public OnPage {
 protected:
  MenuVisitsTest() : OnPage("Home"), menu(FindAll<MenuHUDController>().at(0)) {}
  SceneObject& Page(const std::string& name) { return *menu->Owner().FindChild("Pages/" + name); }
  // Leaves out Home, because it is where the other pages lead back to.
  std::vector<std::string> Pages() {
    std::vector<std::string> names;
    for (const SceneObject* page : menu->Owner().FindChild("Pages")->Children())
      if (page->name != "Home") names.push_back(page->name);
    return names;
  }
  void Visit(const std::string& name) {
    Page(name).SetActive(true);
    Play(0.1f);
  }
  // Joins the names of all active pages with commas. Comparing the result with a single name
  // therefore also proves that no second page is open.
  std::string Open() {
    std::string open;
    for (const SceneObject* page : menu->Owner().FindChild("Pages")->Children())
      if (page->ActiveSelf()) open += (open.empty() ? "" : ", ") + page->name;
    return open;
  }
  // Counts objects by the names of their parent and themselves, so that a failure shows which have increased.
  std::map<std::string, int> Objects() {
    std::map<std::string, int> objects;
    // A std::function, because the lambda calls itself for the children. The root isn't counted
    // itself, it only gives its name to the keys.
    const std::function<void(const SceneObject&)> add = [&](const SceneObject& object) {
      for (const SceneObject* child : object.Children()) {
        ++objects[object.name + "/" + child->name];
        add(*child);
      }
    };
    add(menu->Owner().Root());
    return objects;
  }

  Ref<MenuHUDController> menu;
};

TEST_F(MenuVisitsTest, EachPageLeadsBackAndHome) {
  for (const std::string& page : Pages()) {
    Visit(page);
    ASSERT_EQ(Open(), page);
    menu->HandleBack(false, false);
    Play(0.1f);
    EXPECT_FALSE(Page(page).ActiveSelf()) << page;
    // Only some page has to be open here, as one step back needn't lead to Home.
    EXPECT_NE(Open(), "") << "no page is open after leaving " << page;

    menu->HandleBack(true, false);
    Play(0.1f);
    EXPECT_EQ(Open(), "Home") << "the first page must be open after leaving " << page;

    // Goes home from the page itself this time. Above, the step back came first, so that the page
    // was already closed.
    Visit(page);
    menu->HandleBack(true, false);
    Play(0.1f);
    EXPECT_EQ(Open(), "Home") << "the first page must be open after going home directly from " << page;
  }
}

TEST_F(MenuVisitsTest, GoingBackLeadsToThePreviousPage) {
  const auto& pages = *Find<MenuPages>();
  // Three pages are opened in a row without a step back, so they must come back in reverse order.
  // The last round of the loop also goes back from Home itself.
  pages.Open<EquipmentLoadoutController>();
  pages.Open<EquipmentWeaponController>("Weapons");
  pages.Open<ShopController>();
  for (const char* left : {"Shop", "Weapons", "Equipment", "Home"}) {
    EXPECT_EQ(Open(), left);
    menu->HandleBack(false, false);
    Play(0.1f);
  }
  pages.Open<OptionsController>();
  // Opens a part of the options directly, so that going home has to close two levels at once.
  pages.Find<OptionsController>()->View().pages[0]->Owner().SetActive(true);
  menu->HandleBack(true, false);  // from a part of the options, too
  EXPECT_EQ(Open(), "Home");
}

// With too many rows, the last one would be below the screen or the button there.
TEST_F(MenuVisitsTest, TheRowsOfEachOptionsPageFit) {
  Visit("Options");
  const OptionsView& options = Find<MenuPages>()->Find<OptionsController>()->View();
  std::vector<SceneObject*> parts{options.optionsMainController.Get()};
  for (const auto& page : options.pages) parts.push_back(&page->Owner());
  const Vec2 size = Screen::Size();
  const Rect screen{0, 0, size.x, size.y};
  for (SceneObject* part : parts) {
    // Shows one part at a time, since rows of different parts may share the same place.
    part->SetActive(true);
    PlayFrame();
    std::vector<Rect> taken;
    for (const SceneObject* row : part->Children()) {
      if (!row->ActiveSelf()) continue;
      const Rect place = ScreenRectOf(*row);
      // Compares the row with those before it, so each pair is checked once. Rows that aren't
      // active take no space and have been skipped.
      const auto covers = [&](const Rect& other) { return other.Overlaps(place); };
      EXPECT_TRUE(screen.Contains(place.Min()) && screen.Contains(place.Max())) << row->name;
      EXPECT_TRUE(std::ranges::none_of(taken, covers)) << row->name;
      taken.push_back(place);
    }
    part->SetActive(false);
  }
}

TEST_F(MenuVisitsTest, ThirtyVisitsLeaveNoObjectsBehind) {
  const auto visitAll = [this] {
    for (const std::string& page : Pages()) {
      Visit(page);
      menu->HandleBack(true, false);
      Play(0.04f);
    }
  };
  for (int round = 0; round < 2; ++round) visitAll();  // the first visits create the lists' rows
  Play(5);                                             // waits for late answers
  const auto objects = Objects();
  // Counted after the wait, so that routines which end on their own don't raise the starting
  // value.
  const std::size_t routines = RoutineRunner::Count();
  for (int round = 0; round < 30; ++round) visitAll();
  Play(5);
  std::string grown;
  for (const auto& [name, count] : Objects()) {
    const auto before = objects.find(name);
    // Names that are new or have a higher count are reported. Fewer objects than before are fine,
    // as lists may have dropped rows.
    if (before == objects.end() || before->second < count) grown += name + " ";
  }
  EXPECT_EQ(grown, "");
  EXPECT_LE(RoutineRunner::Count(), routines);
}

}
