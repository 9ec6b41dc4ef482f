/*
 * Runs the splash screen in a small scene and checks when it gives way to the tutorial or the main
 * scene, and what holds it back. Prepared Java answers replace the device's Google services, and a
 * replaced opener catches the address of the store. The answers must be set before Start(),
 * because the splash checks them while it starts, and again when the application returns from a
 * pause.
 */
#include "game/menu/hub/splash.h"

#include "engine/scene/application.h"
#include "engine/scene/find.h"
#include "engine/storage/settings.h"
#include "engine/ui/widgets.h"
#include "game/framework/texts/localization_text.h"
#include "services/device/dialogs.h"
#include "services/device/java.h"
#include "services/panels/panel.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

// Contains just the parts that the view uses. The controller gets the view last, when its parts
// are in place.
void BuildSmallSplash() {
  SceneObject& screen = Create("Splash");
  screen.Add<Canvas>();
  auto& view = screen.Add<SplashView>();
  view.progress = &Child<ScrollBar>(screen, "progress");
  view.hintText = &Child<Text>(screen, "hintText");
  view.hintText->With<LocalizationTextUI>();
  Child<Button>(screen, "btnSkip").OnClick.Add(&view, &SplashView::OnSplashBtnSkipClick);
  screen.Add<SplashController>().SetView(view);
}

class SplashTest : public WorldTest {
 protected:
  // "Splash" is registered first, and Start() loads it as scene 0. The two possible successors are
  // empty, since only their names matter.
  SplashTest() {
    Scenes::Register("Splash", BuildSmallSplash);
    for (const char* next : {"Tutorial", "MainScene"}) Scenes::Register(next, [] {});
  }
  // Two frames are needed: after the first, loading of the next scene hasn't begun yet, as the
  // test for skipping shows.
  static void Start() {
    Scenes::Load(0);
    PlayFrame();
    PlayFrame();
  }
  static void AnswerPlayServices(int code) {
    Java::Answer("com.google.android.gms.common.GoogleApiAvailability", "isGooglePlayServicesAvailable",
                 code);
  }
  // No frame passes during the pause, so the return itself has to cause the new check.
  static void LeaveAndReturn() {
    Application::SetPaused(true);
    Application::SetPaused(false);
  }
  static const std::string& Scene() { return Scenes::Active().name; }
};

TEST_F(SplashTest, TheTutorialStartsUntilItHasBeenCompleted) {
  for (const auto& [completed, next] : {std::pair{0, "Tutorial"}, {1, "MainScene"}, {2, "MainScene"}}) {
    Settings::SetInt("TutorialComplete", completed);
    Start();
    // The change is due after about four seconds: at 3.8 the bar is full but the splash still
    // there, and 0.3 seconds later the next scene is active.
    Play(3.8f);
    EXPECT_EQ(Scene(), "Splash");
    EXPECT_EQ(Find<SplashView>()->progress->Size(), 1);
    Play(0.3f);
    EXPECT_EQ(Scene(), next) << completed;
  }
  EXPECT_EQ(Settings::GetInt("AllowNotificationsFlag"), 2);  // the number of starts is three by now
}

TEST_F(SplashTest, ProblemsAreShownAndCheckedAgainAfterAPause) {
  for (const auto& [code, text] : {std::pair{1, "Google Play Services are missing on your device."},
                                   {2, "Please update your Google Play Services."},
                                   {3, "Google Play Services disabled on your device."},
                                   {9, "Google Play Services are invalid."},
                                   {18, "Google Play Services are updating."},
                                   {5, "Google Play Services are unavailable."}}) {
    AnswerPlayServices(code);
    Start();
    EXPECT_EQ(Panel::Top()->Content().title, "Error");
    EXPECT_EQ(Panel::Top()->Content().text, text) << code;
    // Five seconds are more than the usual four, so it's the problem that keeps the splash open.
    Play(5);
    EXPECT_EQ(Scene(), "Splash") << code;
  }
  // The first return still finds the last problem and changes nothing. Only after the answer 0 may
  // the second one continue.
  LeaveAndReturn();
  Play(5);
  EXPECT_EQ(Scene(), "Splash");
  AnswerPlayServices(0);
  LeaveAndReturn();
  Play(0.1f);
  EXPECT_EQ(Scene(), "Tutorial");  // the screen's own time counts, not the time since the check
}

TEST_F(SplashTest, MissingGameServicesCanBeInstalledFromTheStore) {
  std::string opened;
  Device::SetOpener([&](const std::string& address) { opened = address; });
  // An empty object instead of a launch intent is Android's way to say that the package can't be
  // started, so the games app counts as missing.
  Java::Answer("android.content.pm.PackageManager", "getLaunchIntentForPackage", JavaObject());
  Start();
  EXPECT_THAT(Panel::Top()->Content().buttons, testing::ElementsAre("Install"));
  Tap(Panel::Top()->buttons[0]);
  EXPECT_EQ(opened, "market://details?id=com.google.android.play.games");
  // Opening the store doesn't solve the problem yet, so the splash must stay.
  Play(5);
  EXPECT_EQ(Scene(), "Splash");
}

TEST_F(SplashTest, SkippingWorksOnceTheSceneIsReady) {
  // Plays single frames instead of calling Start(), to press the button at each stage of loading.
  Scenes::Load(0);
  PlayFrame();
  auto* view = Find<SplashView>();
  EXPECT_THAT(view->hintText->text, testing::StartsWith("preload_hint_00"));
  view->OnSplashBtnSkipClick();  // ignored, because loading hasn't started
  PlayFrame();
  view->OnSplashBtnSkipClick();  // ignored, because the next scene isn't ready
  PlayFrame();
  EXPECT_EQ(Scene(), "Splash");
  // This tap goes through the button's OnClick, unlike the direct calls above, and leads on long
  // before the four seconds are over.
  Tap(*FindByName("btnSkip"));
  EXPECT_EQ(Scene(), "Tutorial");
}

}
