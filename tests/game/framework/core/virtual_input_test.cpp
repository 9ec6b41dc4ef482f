// The on-screen controls, as the game reads them while fingers use them.
#include "game/framework/core/virtual_input.h"

#include "engine/scene/find.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "engine/ui/input_field.h"
#include "game/framework/core/touch_controls.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

using Controls = CrossPlatformInputManager;

// Records what a component reads in each frame.
class Reader : public Component {
 public:
  // Tests empty this with std::exchange, so that each check sees only what was read since the last
  // one.
  std::string jump;
  std::vector<float> steps;

 private:
  // The order of the checks fixes the text: a frame in which the button goes down adds "down held
  // ". Zero steps are left out, so the last entry of steps is the last real movement and not the
  // return to rest.
  void EachFrame() override {
    if (Controls::GetButtonDown("Jump")) jump += "down ";
    if (Controls::GetButton("Jump")) jump += "held ";
    if (Controls::GetButtonUp("Jump")) jump += "up ";
    if (const float step = Controls::GetAxis("Horizontal"); step != 0) steps.push_back(step);
  }
};

class VirtualInputTest : public WorldTest {
 protected:
  template <class T>
  T& Make(const char* name, float x) {
    // Controls are 200 wide and stand at the same height, so two of them in one test need x values
    // at least 200 apart, or a finger could hit the wrong one.
    T& control = controls.Child<T>(name);
    control.place = {Anchor::BottomLeft, {x, 100}, {200, 200}};
    return control;
  }
  Canvas& controls = Create("Controls").Add<Canvas>();
  Reader& reader = Create("Player").Add<Reader>();
};

TEST_F(VirtualInputTest, AButtonGoesDownAndUpOnce) {
  TouchButton& jump = Make<TouchButton>("Jump", 100);
  jump.Name = "Jump";
  Tap(jump);
  EXPECT_EQ(std::exchange(reader.jump, ""), "down held up ");

  // Two calls for the same name are undone by a single EnableEvent. DisableEvents behaves
  // differently: it counts, as a later test shows.
  Controls::DisableEvent("Jump");
  Controls::DisableEvent("Jump");
  Tap(jump);
  EXPECT_EQ(reader.jump, "");
  Controls::EnableEvent("Jump");
  Tap(jump);
  EXPECT_EQ(std::exchange(reader.jump, ""), "down held up ");

  Input::FeedTouch(0, true, jump.ScreenRect().Centre());  // the button is hidden while a finger presses it
  PlayFrame();
  jump.Owner().SetActive(false);
  PlayFrame();
  EXPECT_EQ(reader.jump, "down held ") << "hiding the button must not count as releasing it";
}

// The grenade button needs these events to know whether a finger is on it.
TEST_F(VirtualInputTest, AButtonReportsWhenAFingerIsOverIt) {
  TouchButton& grenade = Make<TouchButton>("Grenade", 100);
  std::string told;
  grenade.OnEnter.Add([&](const PointerEvent&) { told += "enter "; });
  grenade.OnLeave.Add([&](const PointerEvent&) { told += "leave "; });
  Tap(grenade);
  EXPECT_EQ(told, "enter leave ");
}

TEST_F(VirtualInputTest, KeysMoveAnAxisSmoothly) {
  Controls::SwitchTo(Controls::Source::Hardware);
  // There is no pad in this test to hold the pointer, so it is held by hand.
  Input::HoldPointer(true);
  Input::FeedKey(Key::W, true);
  PlayFrame();
  EXPECT_EQ(Controls::GetAxisRaw("Vertical"), 1);
  EXPECT_NEAR(Controls::GetAxis("Vertical"), 0.06f, 0.001f);
}

// While a page covers the match or the player is typing, the pad releases the pointer. Keys that are held
// then count as released. Keys pressed during that time are ignored by the match.
TEST_F(VirtualInputTest, KeysAndMouseWorkWhileNothingCoversThePad) {
  Controls::SwitchTo(Controls::Source::Hardware);
  Make<TouchPad>("Pad", 400);
  InputField& name = Make<InputField>("Name", 900);
  Image& menu = Create("Menu").Add<Canvas>().Child<Image>("Page");
  menu.place = Place::Fill();
  // The page starts hidden, so that the pad is uncovered for the first key press.
  menu.Owner().SetActive(false);
  PlayFrame();
  Press(Key::Space);
  EXPECT_EQ(std::exchange(reader.jump, ""), "down held up ");
  // For both functions true takes the input away from the match and false gives it back, so one
  // loop can run the same checks for a page and for a text field.
  const std::vector<std::function<void(bool)>> ways{[&](bool covers) { menu.Owner().SetActive(covers); },
                                                    [&](bool writes) { name.SetFocused(writes); }};
  for (const auto& cover : ways) {
    Input::FeedKey(Key::Space, true);
    PlayFrame();
    EXPECT_EQ(std::exchange(reader.jump, ""), "down held ");
    cover(true);
    Play(0.1f);
    // The key is still physically down. GetButton already reports it as released, but no "up" may
    // be seen, or covering the pad would look like letting go of the button.
    EXPECT_THAT(std::exchange(reader.jump, ""), testing::Not(testing::HasSubstr("up")));
    EXPECT_FALSE(Controls::GetButton("Jump"));
    Input::FeedKey(Key::Space, false);
    PlayFrame();
    // Both keys go down while the pad is covered and stay down when it is uncovered. The axis then
    // follows W again, but Space must not become a jump: the text is still empty at the end of the
    // round, after the key was released too.
    for (const Key key : {Key::Space, Key::W}) Input::FeedKey(key, true);
    Play(0.1f);
    EXPECT_EQ(Controls::GetAxisRaw("Vertical"), 0);
    cover(false);
    Play(0.1f);
    EXPECT_EQ(Controls::GetAxisRaw("Vertical"), 1);
    for (const Key key : {Key::Space, Key::W}) Input::FeedKey(key, false);
    Play(0.1f);
    EXPECT_EQ(reader.jump, "");
  }
}

TEST_F(VirtualInputTest, ControlsDisabledTwiceMustBeEnabledTwice) {
  // The press is made before the controls are disabled and is kept meanwhile, so the button reads
  // as held again after the second EnableEvent.
  Controls::Touch().Press("Reverse");
  Controls::DisableEvents();
  Controls::DisableEvents();
  Controls::EnableEvent("Reverse");
  EXPECT_FALSE(Controls::GetButton("Reverse"));
  Controls::EnableEvent("Reverse");
  EXPECT_TRUE(Controls::GetButton("Reverse"));
}

TEST_F(VirtualInputTest, TheStickFollowsTheFingerAndReturns) {
  TouchStick& stick = Make<TouchStick>("Stick", 100);
  Drag(stick, {stick.radius / 2, 0});
  ASSERT_FALSE(reader.steps.empty());
  // The axis is the distance from the centre divided by the radius, so half the radius gives 0.5.
  // The axis is back at 0 once the finger is lifted, but the reader skips zeros and still ends
  // with 0.5.
  EXPECT_NEAR(reader.steps.back(), 0.5f, 0.01f);
  EXPECT_EQ(Controls::GetAxis("Horizontal"), 0);
  Drag(stick, {-1000, 0});
  EXPECT_EQ(reader.steps.back(), -1);
}

TEST_F(VirtualInputTest, ThePadReportsHowFarToTurn) {
  Vec2 looked{0};
  Controls::updateTouchPad.Add(
      [&](float horizontal, float vertical) { looked += Vec2(horizontal, vertical); });
  TouchPad& pad = Make<TouchPad>("Pad", 400);
  Drag(pad, {60, -20});
  EXPECT_NEAR(looked.x, 60, 0.01f);
  EXPECT_NEAR(looked.y, -20, 0.01f);

  const Vec2 start = pad.ScreenRect().Centre();
  Input::FeedTouch(0, true, start);  // a swipe that ends before the next frame
  Input::FeedTouch(0, false, start + Vec2(60, -20));
  Play(0.1f);
  // The first drag left 60 here and the swipe adds another 60, so it counts in full although no
  // frame saw the finger down.
  EXPECT_NEAR(looked.x, 120, 0.01f);
}

}
