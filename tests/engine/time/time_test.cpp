/*
 * Tests how the length of a frame turns into physics steps of 0.02 s. A StepCounter counts frames
 * and steps and notes the time it sees in both, while the test runs frames of chosen length and
 * speed through Frame::Run.
 */
#include "engine/time/time.h"

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "tests/support/world_test.h"

namespace {

class StepCounter : public Component {
 public:
  int steps = 0, frames = 0;
  float stepTime = 0, frameTime = 0;

 private:
  // Time::FrameTime gives the step's length here, but the scaled length of the frame in EachFrame.
  void EachPhysicsStep() override { ++steps, stepTime = Time::FrameTime(); }
  void EachFrame() override { ++frames, frameTime = Time::FrameTime(); }
};

}

class TimeTest : public WorldTest {};

TEST_F(TimeTest, PhysicsStepsHaveAFixedLengthAtAnyFrameRate) {
  struct Case {
    float scale, frame;
    int frames, steps;
    float frameTime;
  };
  // The time of a frame is capped and scaled, then divided into steps: 10 s count as 0.25 s, which
  // holds 12 whole steps.
  for (const Case& one : std::vector<Case>{{1, 0.02f, 50, 50, 0.02f},
                                           {1, 0.05f, 20, 50, 0.05f},
                                           {1, 0.005f, 200, 50, 0.005f},
                                           {0.5f, 0.02f, 50, 25, 0.01f},
                                           // A long loading time must not cause a burst of steps.
                                           {1, 10, 1, 12, 0.25f},
                                           {0, 0.02f, 50, 0, 0}}) {
    SCOPED_TRACE(one.frame);
    Time::SetScale(one.scale);
    StepCounter& counter = Create("counter").Add<StepCounter>();
    for (int frame = 0; frame < one.frames; ++frame) Frame::Run(one.frame);
    EXPECT_EQ(counter.frames, one.frames);
    EXPECT_EQ(counter.steps, one.steps);
    EXPECT_FLOAT_EQ(counter.frameTime, one.frameTime);
    EXPECT_FLOAT_EQ(counter.stepTime, one.steps > 0 ? 0.02f : 0);
    // The real time is neither capped nor scaled.
    EXPECT_FLOAT_EQ(Time::RealFrameTime(), one.frame);
  }
}
