// The loading screens of the menu.
#include "game/menu/hub/loading.h"

#include "engine/ui/widgets.h"
#include "game/account/connection_popups.h"
#include "game/framework/platform/ads_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "tests/support/world_test.h"

namespace {

// Holds a loading screen that stays inactive until a test opens it, and a pending popup whose
// opacity shows whether it is hidden meanwhile.
class LoadingTest : public WorldTest {
 protected:
  LoadingTest() {
    loading.progressImage = &loading.Owner().AddChild("bar").Add<Image>();
    loading._main = &loading.Owner().AddChild("_main");
    loading._additional = &loading.Owner().AddChild("_additional");
  }
  SceneObject& overlay = Create("Loading");
  // The comma operator deactivates the object before the component is added, so the screen can't
  // start until the constructor has set its parts. The overlay has to be declared first.
  Loading& loading = (overlay.SetActive(false), overlay.Add<Loading>());
  CanvasGroup& pending = With<CanvasGroup>(Create("Pending").Add<PopupPending>().Owner());
};

TEST_F(LoadingTest, TheBarFillsOverTimeAndTheDeviceStaysAwake) {
  loading.Owner().SetActive(true);
  EXPECT_TRUE(loading._main->Active() && !loading._additional->Active());
  EXPECT_TRUE(Screen::KeptAwake());
  EXPECT_EQ(pending.opacity, 0);
  // The bar stays empty at 1.4 seconds, is partly filled at 2.9 and full at 4.1.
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
  AdsManager::Instance()->SetIsShowing(true);
  loading.Owner().SetActive(true);
  EXPECT_TRUE(!loading._main->Active() && loading._additional->Active());
}

TEST_F(LoadingTest, HidesImmediatelyIfAnotherMessageIsShown) {
  // Set beforehand to show that a screen which hides at once doesn't let the device sleep.
  Screen::KeepAwake(true);
  // These flags are static, so each is reset after its turn to leave the next case and later tests
  // unaffected.
  for (bool* news : {&MainSceneConnection::IsDisconnected, &MainSceneConnection::showGameModeLoading}) {
    *news = true;
    loading.Owner().SetActive(true);
    EXPECT_FALSE(loading.Owner().Active());
    EXPECT_EQ(pending.opacity, 1);
    EXPECT_TRUE(Screen::KeptAwake());
    *news = false;
  }
}

}
