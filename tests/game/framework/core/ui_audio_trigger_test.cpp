/*
 * Taps widgets on a canvas and inspects the voices that their triggers start. Make gives the
 * widgets of a test the same clip, so voices differ only in their source.
 */
#include "game/framework/core/ui_audio_trigger.h"

#include "engine/scene/find.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

class ClickSoundTest : public WorldTest {
 protected:
  Widget& Make(const char* name, float x) {
    Widget& widget = canvas.Child<Widget>(name);
    widget.place = {Anchor::BottomLeft, {x, 0}, {100, 100}};
    widget.With<UIAudioTrigger>().onPointerClickAudio = click;
    return widget;
  }
  Canvas& canvas = Create("Menu").Add<Canvas>();
  std::shared_ptr<AudioClip> click = std::make_shared<AudioClip>(60.0f, 0);
};

TEST_F(ClickSoundTest, ButtonsShareFiveSources) {
  const Widget &one = Make("One", 0), &other = Make("Other", 200);
  Tap(one);
  ASSERT_EQ(Sound::Voices().size(), 1u);
  EXPECT_EQ(Sound::Voices()[0].clip, click);
  EXPECT_EQ(Sound::Voices()[0].source->output->name, "SoundFX");
  // This makes six taps in all, one on the first widget and five on the other. Only five voices
  // remain, so the limit counts for both together.
  for (int i = 0; i < 5; ++i) Tap(other);
  EXPECT_EQ(Sound::Voices().size(), 5u);
}

TEST_F(ClickSoundTest, AButtonThatHidesItsPageStillPlaysItsSound) {
  Widget& close = Make("Close", 0);
  close.With<Button>().OnClick.Add([&] { close.Owner().SetActive(false); });
  Tap(close);
  EXPECT_EQ(Sound::Voices().size(), 1u);
}

TEST_F(ClickSoundTest, DifferentClickSoundsCanShareAPool) {
  Make("One", 0).With<UIAudioTrigger>().prefabName = "OtherSource";
  // The widget with the default source is tapped first, so the pool is already in use when the
  // other one asks for its own source.
  Tap(Make("Two", 200));
  Tap(*canvas.Owner().FindChild("One"));
  EXPECT_EQ(Sound::Voices().back().source->Owner().name, "OtherSource");
}

}
