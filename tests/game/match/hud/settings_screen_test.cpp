// The settings page of a match.
#include "game/match/hud/settings_screen.h"

#include "engine/scene/find.h"
#include "engine/ui/widgets.h"
#include "game/framework/core/app_controller.h"
#include "game/match/hud/pause_screen.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

SceneObject& Hidden(const char* name) {
  SceneObject& object = Create(name);
  object.SetActive(false);
  return object;
}

class SettingsScreenTest : public WorldTest {
 protected:
  SettingsScreenTest() {
    // The pause page is only a stand for the group, the loadouts and the controller that the
    // settings work with. It is never activated.
    SceneObject& pausePage = Hidden("Pause");
    pauseView.canvasGroup = &pausePage.Add<CanvasGroup>();
    pauseView.loadouts = &pausePage.AddChild("Loadouts");
    view.pauseController = &pausePage.Add<PauseController>();
    view.pauseController->SetView(pauseView);
    settings.SetView(view);
  }
  PauseView& pauseView = Create("PauseView").Add<PauseView>();
  // The screen must be declared before the view and the controller, which are added to it, and is
  // hidden so that they start only when a test opens it.
  SceneObject& screen = Hidden("Settings");
  SettingsView& view = screen.Add<SettingsView>();
  SettingsController& settings = screen.Add<SettingsController>();
};

TEST_F(SettingsScreenTest, CoversThePauseScreenAndReturnsToIt) {
  SceneObject& page = Create("Page");
  page.SetActive(false);
  settings.SetPreviousPage(&page);
  screen.SetActive(true);
  // The pause screen is made transparent rather than inactive. Its loadouts are hidden separately,
  // and both must come back on return.
  EXPECT_EQ(pauseView.CanvasGroup()->opacity, 0);
  EXPECT_FALSE(pauseView.loadouts->ActiveSelf());
  view.OnBackBtnClick();
  EXPECT_FALSE(screen.Active());
  EXPECT_TRUE(page.Active());
  EXPECT_EQ(pauseView.CanvasGroup()->opacity, 1);
  EXPECT_TRUE(pauseView.loadouts->ActiveSelf());

  // The page is hidden again first, otherwise the last check couldn't tell whether Escape had
  // opened it.
  page.SetActive(false);
  screen.SetActive(true);
  Press(Key::Escape);
  EXPECT_FALSE(screen.Active());
  EXPECT_FALSE(page.Active());  // the settings have forgotten this page after returning to it once
}

TEST_F(SettingsScreenTest, AimAssistsCanBeChosenExceptInTournaments) {
  InputSettings& input = AppController::Instance()->Model()->InputSettings();
  view.AutoAim_On();
  view.AutoAttack_Off();
  // The choice is already stored but reported as off, until the settings are told that this isn't
  // a tournament.
  EXPECT_FALSE(input.AutoAim());
  input.SetIsTournament(false);
  EXPECT_TRUE(input.AutoAim());
  EXPECT_FALSE(input.AutoAttack());
}

}
