/*
 * Builds the waiting page of a match, its countdown sounds, the fade to black and a separate panel
 * for the kill zone. AddWaiting adds the fade first, then the page with its sounds. The page
 * starts hidden, and its LoadingMatch component is given the widgets built here. The sounds sit on
 * an object beside the page and read that same component in each frame.
 */
#include "content/covering.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/screen.h"
#include "engine/ui/widget_animator.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/loading_match.h"

using namespace MatchLook;

namespace {

constexpr float kFadeSeconds = 0.5f;
constexpr float kStrip = 230, kKeysHeight = 140, kKeysWidth = 1200;

// Plays a sound for each of the last seconds before the match, and one when it begins.
class StartSounds : public Component {
 public:
  Ref<LoadingMatch> waiting;
  Ref<AudioSource> second, start;

 private:
  static constexpr int kCounted = 5;

  void EachFrame() override {
    const int left = waiting->SecondsLeft();
    // The exchange stores the new value even when nothing plays, so a second sounds once however
    // many frames it lasts: 6 to 5 plays, 5 to 5 doesn't, and 0 is silent.
    if (std::exchange(left_, left) != left && left > 0 && left <= kCounted) second->Play();
    const bool isWaiting = waiting->Owner().Active();
    // Only the change from shown to hidden counts, so a page that has not been shown yet makes no
    // sound.
    if (std::exchange(wasWaiting_, isWaiting) && !isWaiting) start->Play();
  }

  int left_ = 0;
  bool wasWaiting_ = false;
};

// Adds the waiting screen. It looks like the loading screen before it: the same picture, with the same text
// in the same place.
void AddWaitingScreen(SceneObject& screen) {
  SceneObject& page = screen.AddChild("LoadingMatch");
  page.SetActive(false);
  auto& loading = page.Add<LoadingMatch>();
  Panel(page, "Ground", Place(), Look::kGround);
  loading.preview = &Panel(page, "preview", {Anchor::Center, {0, 0}, {0, 0}}, Color::White);
  loading.preview->With<Covering>().shape = {16, 9};
  // With a keyboard, the strip is 230 + 140 = 370 high, which leaves room for the line of keys.
  const float strip = OnTouchScreen() ? kStrip : kStrip + kKeysHeight;
  Panel(page, "Shade", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, strip}}, Look::kGround.WithAlpha(0.8f));
  if (!OnTouchScreen())
    AddKeyLine(page, {Anchor::Bottom, {0, kStrip - 20}, {kKeysWidth, kKeyLine}}, KeyLine::Usual);
  const auto addState = [&page](const char* key, float height) -> SceneObject& {
    SceneObject& state = page.AddChild(key);
    PlaceOf(state) = Place();
    Localized(state, "Text", {Anchor::Bottom, {0, height}, {1200, 48}}, key, Look::kBody);
    return state;
  };
  loading.waitingState = &addState("match_waiting", 150);
  loading.startingState = &addState("menu_entering_match", 76);
  loading.startingState->GetBelow<Text>(true)->color = Look::kFaintText;
  // The starting text stays active, so it is what the page shows first.
  loading.waitingState->SetActive(false);
  loading.countdown = &Label(*loading.waitingState, "countdown", {Anchor::Bottom, {0, 64}, {600, 76}}, {},
                             Look::kTitle, Anchor::Center);

  // Not a child of the page, because the start sound is due just when the page becomes inactive.
  SceneObject& voice = screen.AddChild("StartSounds");
  auto& sounds = voice.Add<StartSounds>();
  sounds.waiting = &loading;
  sounds.second = &Sounding(voice, "countdown");
  sounds.start = &Sounding(voice, "start");
}

// Adds the fade to black. It also covers the first frame of matches that start immediately, because the
// screen isn't filled yet.
void AddFadeBlack(SceneObject& screen) {
  Image& black = Panel(screen, "FadeBlack", Place(), Color::Black);
  const auto darken = [&black](float progress) { black.tint = Color::Black.WithAlpha(progress); };
  black.With<WidgetAnimator>().Add("FadeOut", {.seconds = kFadeSeconds, .show = darken, .leadsIn = true});
}

}

void AddKillZone(SceneObject& screen) {
  SceneObject& panel =
      Ground(screen, "KillZone", {Anchor::Center, {0, 140}, {900, 180}}, Look::kGround.WithAlpha(0.85f))
          .Owner();
  panel.SetActive(false);
  // The margins leave 900 - 48 = 852 units for each line.
  Label(panel, "Text", Place::Fill({.left = 24, .right = 24}), {}, Look::kBody, Anchor::Center).wraps = true;
}

void AddWaiting(SceneObject& screen) {
  AddFadeBlack(screen);
  AddWaitingScreen(screen);
}
