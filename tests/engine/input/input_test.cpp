/*
 * Checks how fed keys, touches and stick positions turn into the state that a game reads. Key and
 * touch events wait until the next frame, so the tests feed first, then play a frame and look. A
 * stick takes effect without one. Axes come in two forms, a raw one that jumps and one that glides
 * towards it.
 */
#include "engine/input/input.h"

#include "tests/support/world_test.h"

namespace {

class InputTest : public WorldTest {
 protected:
  // Returns "p" if the key was just pressed, "h" while it is held, and "r" if it was just released.
  static std::string Flags(Key key) {
    std::string flags;
    if (Input::Pressed(key)) flags += 'p';
    if (Input::Held(key)) flags += 'h';
    if (Input::Released(key)) flags += 'r';
    return flags;
  }
  // Plays the frame before it looks, so each call moves the time on by one frame.
  static std::string NextFlags(Key key) {
    PlayFrame();
    return Flags(key);
  }
};

TEST_F(InputTest, PressedAndReleasedLastForOneFrame) {
  Input::FeedKey(Key::R, true);
  // Nothing is visible yet, as no frame has started since the event.
  EXPECT_EQ(Flags(Key::R), "");
  EXPECT_EQ(NextFlags(Key::R), "ph");
  Input::FeedKey(Key::R, true);  // windows repeat the event while a key is held
  EXPECT_EQ(NextFlags(Key::R), "h");
  Input::FeedKey(Key::R, false);
  EXPECT_EQ(NextFlags(Key::R), "r");
  EXPECT_EQ(NextFlags(Key::R), "");

  // Both events fall into the same frame, which therefore reports all three states at once.
  Input::FeedKey(Key::R, true);
  Input::FeedKey(Key::R, false);
  EXPECT_EQ(NextFlags(Key::R), "phr") << "a press and release between two frames must not be lost";
  EXPECT_EQ(NextFlags(Key::R), "");
}

TEST_F(InputTest, ATouchBetweenTwoFramesBeginsAndEnds) {
  // The two events are spread over two frames, so that a game sees the beginning before the end.
  // The end has the later position, and the touch is gone in the third frame.
  Input::FeedTouch(3, true, {10, 20});
  Input::FeedTouch(3, false, {12, 20});
  PlayFrame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Began);
  EXPECT_TRUE(Input::AnyHeld());
  PlayFrame();
  ASSERT_EQ(Input::Touches().size(), 1u);
  EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Ended);
  EXPECT_EQ(Input::Touches()[0].position, Vec2(12, 20));
  PlayFrame();
  EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, AxesComeFromKeysAndStick) {
  Input::FeedKey(Key::A, true);
  Input::FeedKey(Key::Up, true);
  PlayFrame();
  EXPECT_EQ(Input::RawAxis("Horizontal"), -1);
  EXPECT_EQ(Input::RawAxis("Vertical"), 1);
  // The smooth axis covers about 0.06 in this frame while the raw one is already at -1.
  EXPECT_NEAR(Input::Axis("Horizontal"), -0.06f, 0.001f);
  Play(0.4f);
  EXPECT_EQ(Input::Axis("Horizontal"), -1);

  Input::FeedKey(Key::A, false);
  Input::FeedKey(Key::D, true);
  PlayFrame();
  // Gliding back from -1 would give -0.94; the axis starts again from zero instead.
  EXPECT_NEAR(Input::Axis("Horizontal"), 0.06f, 0.001f) << "the axis must change its direction immediately";
  Play(0.4f);
  // Lets go of the keys that are still held, D and Up, without release events. The smooth axis
  // then glides back from 1 instead of jumping.
  Input::TakeAway();
  PlayFrame();
  EXPECT_EQ(Input::RawAxis("Horizontal"), 0);
  EXPECT_NEAR(Input::Axis("Horizontal"), 0.94f, 0.001f);
  // Brings the axis back to zero, so the 0.25 below comes from the stick alone.
  Play(0.4f);
  Input::FeedStick({0.25f, 0});
  EXPECT_EQ(Input::Axis("Horizontal"), 0.25f) << "the axis must follow a stick immediately";
  EXPECT_FALSE(Input::AnyHeld());
}

}
