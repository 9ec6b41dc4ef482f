// All texts of the first page, the options, the page for the player's own matches, and all popups can be read
// in every language.
#include "content/controls_panel.h"
#include "content/menu/visit_popups.h"
#include "content/pieces.h"
#include "game/account/connection_popups.h"
#include "game/framework/core/virtual_input.h"
#include "game/menu/options/options.h"
#include "tests/app/menu/legible.h"

namespace {

class LegibleMenuTest : public LegibleTest {
 protected:
  void Visit(SceneObject& screen) {
    screen.SetActive(true);
    Play(0.3f);
    Read(screen);
    screen.SetActive(false);
    PlayFrame();
  }
  void VisitOptions() {
    SceneObject& options = Page("Options");
    options.SetActive(true);
    for (const auto& page : options.Get<OptionsView>()->pages) Visit(page->Owner());
    options.SetActive(false);
  }
  // Reads the list of keys. Without a touch screen, it is below the options for controls, in the menu and
  // during a match.
  void VisitKeys() {
    CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
    SceneObject& screen = Pieces::NewScreen("Keys");
    AddControlsPanel(screen, {Anchor::Top, {0, 0}, {1400, 888}});
    ASSERT_TRUE(FindByName("RareKeys"));
    Visit(*screen.FindChild("Controls"));
  }
};

TEST_P(LegibleMenuTest, EverythingCanBeRead) {
  for (const char* page : {"Home", "OwnGame", "Options"}) Visit(Page(page));
  VisitOptions();
  SceneObject& screen = Find<MenuHUDController>()->Owner().Root();
  Visit(*screen.FindChild("MenuHUD/Sidebar/SidebarMenu"));
  for (SceneObject* popup : std::vector(screen.FindChild("Popups")->Children())) {
    FillPopup(*popup);
    Visit(*popup);
  }
  Visit(*screen.FindChild("PopupNewUpdateView"));
  VisitKeys();
  EXPECT_THAT(faults, testing::IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Languages, LegibleMenuTest, kLanguages);

}
