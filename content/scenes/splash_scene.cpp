/*
 * Builds the first screen and the service objects that are created along with it. The screen shows
 * the product's name, a hint, a progress bar and a skip button in front of the dusk background.
 * SplashView holds the parts that change, and SplashController receives it once they are all in
 * place. The visible bar is separate from the real progress, which CalmBar follows at a limited
 * speed.
 */
#include "content/pieces.h"
#include "content/scenes/dusk.h"
#include "content/scenes/scenes.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/framework/platform/sdk_listeners.h"
#include "game/framework/scene/scene_controller.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/splash.h"

using namespace Pieces;

namespace {

constexpr float kNameSize = 168;
constexpr float kMargin = 96, kBarHeight = 10, kSkipWidth = 240;

// Fills a progress bar slowly. The real loading takes only a moment, but the first screen is shown for
// longer.
class CalmBar : public Component {
 public:
  Ref<ScrollBar> progress;
  Ref<Image> shown;
  float seconds = 0;  // for filling the whole bar

 private:
  void EachFrame() override {
    // Takes the smaller of the real progress and a steady advance, so the bar can't run ahead of
    // the loading. If loading is done at once, the bar still takes `seconds` to fill: with 4.5
    // seconds, a frame of 0.045 seconds adds 1 %.
    shown->fill = std::min(progress->Size(), shown->fill + Time::FrameTime() / seconds);
  }
};

void AddName(SceneObject& screen) {
  Text& name =
      Label(screen, "Name", {Anchor::TopLeft, {kMargin, -120}, {1400, 190}}, "product_name", kNameSize);
  name.shadow = Color::Black.WithAlpha(0.5f);
  name.With<LocalizationTextUI>();
  Panel(screen, "Line", {Anchor::TopLeft, {kMargin + 8, -310}, {220, 8}}, Look::kAccent);
}

void AddProgress(SceneObject& screen, SplashView& view) {
  view.progress = &Child<ScrollBar>(screen, "progress");
  view.progress->place = {{0, 0}, {1, 0}, {0.5f, 0}, {0, 48}, {-2 * kMargin, kBarHeight}};
  // Hides the scroll bar's own handle, as the "shown" image takes its place.
  view.progress->handle->SetActive(false);
  auto& calm = view.progress->With<CalmBar>();
  calm.progress = view.progress;
  calm.shown = &Panel(view.progress->Owner(), "shown", Place(), Look::kAccent);
  calm.shown->fill = 0;
  // The bar is full after nine tenths of the waiting time, such as 4.5 of 5 seconds, and is seen
  // full for a moment. CalmBar divides by this value, so it must be set before the first frame.
  calm.seconds = view.waitTimeSec * 0.9f;
}

void AddSkipButton(SceneObject& screen, SplashView& view) {
  Button& skip =
      TextButton(screen, "btnSkip", {Anchor::BottomRight, {-kMargin, 88}, {kSkipWidth, 76}}, "splash_skip");
  skip.Child<Text>("Label").With<LocalizationTextUI>();
  skip.OnClick.Add(&view, &SplashView::OnSplashBtnSkipClick);
}

void BuildScreen() {
  SceneObject& screen = NewScreen("Splash");
  AddDusk(screen);
  AddName(screen);

  auto& view = screen.Add<SplashView>();
  // Spans the screen's width less both margins, the skip button and a gap, so that a long hint
  // doesn't run into the button.
  const Place hint{{0, 0}, {1, 0}, {0, 0}, {kMargin, 88}, {-2 * kMargin - kSkipWidth - Look::kGap, 76}};
  view.hintText = &Label(screen, "hintText", hint, {});
  view.hintText->With<LocalizationTextUI>();
  AddProgress(screen, view);
  AddSkipButton(screen, view);
  screen.Add<SplashController>().SetView(view);
}

}

void BuildSplash() {
  Create("OrvantaSDK").Add<OrvantaSDK>();
  Create("PushService").Add<PushService>();
  Create("RichMediaService").Add<RichMediaService>();
  Create("SceneController").Add<SceneController>().SceneType = SceneType::MENU;
  BuildScreen();
}
