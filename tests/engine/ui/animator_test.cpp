/*
 * Plays the motions of a WidgetAnimator and checks what they report. The fixture's motions all
 * write their progress to the same number, and their named moments are collected in one list, so a
 * test triggers a motion, lets frames pass and compares both.
 */
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "engine/ui/widgets.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;

class WidgetAnimatorTest : public WorldTest {
 protected:
  WidgetAnimatorTest() {
    Motion leave{.seconds = 0.1f, .show = [this](float progress) { shown = progress; }};
    // Listed from last to first, so the order heard in the first test has to come from the
    // progress and not from this list.
    leave.moments = {{1, "left"}, {0.5f, "half"}, {0, "start"}};
    animator.Add("Leave", leave);
    animator.Add("Come",
                 {.seconds = 0.1f, .show = [this](float progress) { shown = progress; }, .leadsIn = true});
    animator.Add(
        "LookAtMe",
        {.seconds = 0.1f, .show = [this](float progress) { shown = progress; }, .moments = {{1, "round"}}});
    for (const char* moment : {"start", "half", "left", "round"}) {
      animator.At(moment).Add([this, moment] { heard.push_back(moment); });
    }
  }
  WidgetAnimator& animator = Create("Menu").Add<WidgetAnimator>();
  // No progress is negative, so -1 would reveal a motion that was never shown.
  float shown = -1;
  std::vector<std::string> heard;
};

TEST_F(WidgetAnimatorTest, MomentsAreRaisedInOrderEvenInALongFrame) {
  animator.SetTrigger("Nonsense");
  animator.SetTrigger("Leave");
  EXPECT_EQ(shown, 0);
  Frame::Run(0.2f);
  EXPECT_THAT(heard, ElementsAre("start", "half", "left"));
  EXPECT_EQ(shown, 1);
  EXPECT_EQ(animator.Playing(), "");
  Play(0.2f);
  EXPECT_EQ(heard.size(), 3u);
}

TEST_F(WidgetAnimatorTest, AnInterruptedMotionRaisesNoMoreMoments) {
  animator.SetTrigger("Leave");
  PlayFrame();
  animator.Rebind();
  EXPECT_EQ(shown, 0);
  Play(0.2f);
  animator.SetTrigger("Leave");
  PlayFrame();
  animator.SetTrigger("Come");
  Play(0.2f);
  animator.SetTrigger("Leave");
  PlayFrame();
  // Hiding the object stops Leave before its half, and the trigger set while it is hidden is lost.
  // So only the three plays that got a frame add a "start".
  animator.Owner().SetActive(false);
  EXPECT_EQ(shown, 0);
  animator.SetTrigger("Leave");
  animator.Owner().SetActive(true);
  Play(0.2f);
  EXPECT_THAT(heard, ElementsAre("start", "start", "start"));

  // The fixture's handler was added first, so "start" is still recorded before this one ends the
  // motion, in the very frame that would have reached "half" and "left".
  animator.At("start").Add([this] { animator.Rebind(); });
  animator.SetTrigger("Leave");
  Frame::Run(0.2f);
  EXPECT_EQ(heard.back(), "start");

  animator.SetTrigger("Come");
  Play(0.2f);
  // With leadsIn, a motion rests at its end, so Rebind leaves 1 here and not 0.
  animator.Rebind();
  EXPECT_EQ(shown, 1);
}

TEST_F(WidgetAnimatorTest, AFlagRepeatsItsMotionAndStopsWhileTheGameIsPaused) {
  animator.SetBool("LookAtMe", true);
  Play(0.22f);
  EXPECT_GE(heard.size(), 2u);
  Time::SetScale(0);
  const auto count = heard.size();
  Play(0.2f);
  EXPECT_EQ(heard.size(), count);
  Time::SetScale(1);
  animator.SetBool("LookAtMe", false);
  EXPECT_FALSE(animator.GetBool("LookAtMe"));
  EXPECT_EQ(shown, 0);
  Play(0.2f);
  EXPECT_EQ(heard.size(), count);
}

}
