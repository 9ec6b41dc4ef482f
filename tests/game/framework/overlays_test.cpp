// The loading overlays and the settings page of a match.
#include "engine/scene/find.h"
#include "engine/ui/widgets.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/screens/loading.h"
#include "game/framework/screens/settings_screen.h"
#include "game/framework/services/ads_manager.h"
#include "game/hub/main_scene_connection.h"
#include "game/match_ui/pause_loadouts.h"
#include "game/match_ui/pause_screen.h"
#include "game/menu/shell/shell_popups.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

// The object is inactive from the start, so a test can fill in the fields of its components before
// it activates them.
SceneObject& Hidden(const char* name) {
  SceneObject& object = Create(name);
  object.SetActive(false);
  return object;
}

class LoadingTest : public WorldTest {
 protected:
  LoadingTest() {
    loading.progressImage = &loading.Owner().AddChild("bar").Add<Image>();
    loading._main = &loading.Owner().AddChild("_main");
    loading._additional = &loading.Owner().AddChild("_additional");
  }
  Loading& loading = Hidden("Loading").Add<Loading>();
  // Its opacity tells whether the loading screen is hiding the other popup: 0 while the screen is
  // shown and 1 afterwards.
  CanvasGroup& pending = With<CanvasGroup>(Create("Pending").Add<PopupPending>().Owner());
};

TEST_F(LoadingTest, TheBarFillsByTimeAndTheScreenStaysOn) {
  loading.Owner().SetActive(true);
  EXPECT_TRUE(loading._main->Active() && !loading._additional->Active());
  EXPECT_TRUE(Screen::KeptAwake());
  EXPECT_EQ(pending.opacity, 0);
  // The waiting times add up: after 1.4 seconds the bar is still empty, after 2.9 it is partly
  // filled and after 4.1 it is full.
  Play(1.4f);
  EXPECT_EQ(loading.progressImage->fill, 0);
  Play(1.5f);
  EXPECT_GT(loading.progressImage->fill, 0.4f);
  EXPECT_LT(loading.progressImage->fill, 1);
  Play(1.2f);
  EXPECT_EQ(loading.progressImage->fill, 1);
  loading.Owner().SetActive(false);
  EXPECT_FALSE(Screen::KeptAwake());
  EXPECT_EQ(pending.opacity, 1);
}

TEST_F(LoadingTest, AnAdvertHasItsOwnPicture) {
  // Set before the screen is activated, because the picture is chosen at that moment; the check
  // follows without a frame in between.
  AdsManager::Instance()->SetIsShowing(true);
  loading.Owner().SetActive(true);
  EXPECT_TRUE(!loading._main->Active() && loading._additional->Active());
}

TEST_F(LoadingTest, ItHidesAtOnceBehindOtherNews) {
  // The display is already kept awake by something else. A screen that hides at once must leave
  // that alone, although closing it normally ends it.
  Screen::KeepAwake(true);
  // Both flags are static and would keep their value, so each is set back before the next round
  // and for the tests that follow.
  for (bool* news : {&MainSceneConnection::IsDisconnected, &MainSceneConnection::showGameModeLoading}) {
    *news = true;
    loading.Owner().SetActive(true);
    EXPECT_FALSE(loading.Owner().Active());
    EXPECT_EQ(pending.opacity, 1);
    EXPECT_TRUE(Screen::KeptAwake());
    *news = false;
  }
}

class SettingsScreenTest : public WorldTest {
 protected:
  // The order matters: the pause view gets its fields before its controller receives it, and the
  // settings view gets that controller before the settings receive the view. No SetView is handed
  // a half-filled view.
  SettingsScreenTest() {
    SceneObject& pausePage = Hidden("Pause");
    pauseView.canvasGroup = &pausePage.Add<CanvasGroup>();
    pauseView.EquipmentLoadoutController =
        &pausePage.AddChild("Loadouts").Add<PauseLoadouts::EquipmentLoadoutController>();
    view.pauseController = &pausePage.Add<PauseController>();
    view.pauseController->SetView(pauseView);
    settings.SetView(view);
  }
  PauseView& pauseView = Create("PauseView").Add<PauseView>();
  // Declared before the view and the controller, since both are added to this object when the
  // members are initialised.
  SceneObject& screen = Hidden("Settings");
  SettingsView& view = screen.Add<SettingsView>();
  SettingsController& settings = screen.Add<SettingsController>();
};

TEST_F(SettingsScreenTest, ItCoversThePauseScreenAndLeadsBack) {
  SceneObject& page = Create("Page");
  page.SetActive(false);
  settings.SetPreviousPage(&page);
  screen.SetActive(true);
  EXPECT_EQ(pauseView.CanvasGroup()->opacity, 0);
  // The page above was created hidden, so Active() would be false in any case. ActiveSelf reads
  // the object's own flag, which is what the settings page switches.
  EXPECT_FALSE(pauseView.EquipmentLoadoutController->Owner().ActiveSelf());
  view.OnBackBtnClick();
  EXPECT_FALSE(screen.Active());
  EXPECT_TRUE(page.Active());
  EXPECT_EQ(pauseView.CanvasGroup()->opacity, 1);
  EXPECT_TRUE(pauseView.EquipmentLoadoutController->Owner().ActiveSelf());

  // The first return used up the previous page, so closing with Escape now leads nowhere and the
  // page stays hidden.
  page.SetActive(false);
  screen.SetActive(true);
  Press(Key::Escape);
  EXPECT_FALSE(screen.Active());
  EXPECT_FALSE(page.Active());  // forgotten
}

TEST_F(SettingsScreenTest, AimingAidsAreChosenButNotInTournaments) {
  InputSettings& input = AppController::Instance()->Model()->InputSettings();
  view.AutoAim_On();
  view.AutoAttack_Off();
  // Tournament mode is on from the start, so the aid that was just switched on still reads as off.
  // The choice shows as soon as the mode is cleared.
  EXPECT_FALSE(input.AutoAim());
  input.SetIsTournament(false);
  EXPECT_TRUE(input.AutoAim());
  EXPECT_FALSE(input.AutoAttack());
}

}
