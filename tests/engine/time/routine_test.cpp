/*
 * Tests when routines continue, in what order, and what ends them. A Walker's routines append to
 * its text `steps` as they pass their waits, and the tests play frames and compare that text. A
 * routine belongs to the component whose StartRoutine was called, which needn't be the one whose
 * method it runs; several tests rely on this difference.
 */
#include "engine/time/routine.h"

#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "tests/support/world_test.h"

namespace {

class Walker : public Component {
 public:
  std::string steps;

  // Records the frame in which the wait ends.
  template <class Make>
  Routine WaitOnce(Make make) {
    // The wait is made inside the routine and not by the caller, so its time starts when the
    // routine runs.
    auto wait = make();
    co_await wait;
    steps += std::to_string(Time::FrameCount() - firstFrame);
  }
  // Writes before it waits, so it ends one frame after its last number: Count(2) writes 1 at once,
  // 2 in the next frame, and ends in the one after.
  Routine Count(int to) {
    for (int i = 1; i <= to; ++i) {
      steps += std::to_string(i);
      co_await NextFrame();
    }
  }
  // Takes the name by value, because it is used again after the wait, when a caller's temporary
  // would be gone.
  Routine Nested(std::string name) {
    steps += name;
    co_await Count(2);
    steps += name;
  }
  Routine HideItself() {
    co_await NextFrame();
    Owner().SetActive(false);
    // Still runs, because a routine can only be stopped where it waits.
    steps += "on";
    co_await NextFrame();
    steps += "never";
  }
  Routine Fail() {
    // Waits first, so that the exception is thrown while a frame runs and not inside StartRoutine.
    co_await NextFrame();
    throw std::runtime_error("lost");
  }
  Routine Catch() {
    try {
      co_await Fail();
    } catch (const std::exception& problem) {
      steps += problem.what();
    }
  }
  Routine WaitFor(Walker& other) {
    co_await other.Count(100);
    steps += "alone";
  }
  // Taken when the component is created, so WaitOnce counts frames correctly only if it is started
  // in that same frame.
  int firstFrame = Time::FrameCount();
};

}

class RoutineTest : public WorldTest {
 protected:
  Walker& walker = Create("walker").Add<Walker>();
};

// How many frames of 0.02 s each kind of wait takes.
TEST_F(RoutineTest, EachWaitTakesItsNumberOfFrames) {
  struct Case {
    const char* what;
    // The three texts are the frames at speeds 1, 0.5 and 0. An empty one means that the wait
    // hasn't ended after 50 frames. For example, 0.1 s takes 5 frames of 0.02 s, 10 at half speed,
    // and never ends at standstill, while real seconds ignore the speed.
    std::function<void(Walker&)> start;
    std::string frame, frameAtHalfSpeed, frameAtStandstill;
  };
  // Counts the questions of Until. The third one comes in frame 3, so the condition is first asked
  // in the frame after the start.
  static int asked = 0;
  const auto thirdTime = [] { return ++asked == 3; };
  const std::vector<Case> cases{
      {"next frame", [](Walker& w) { w.StartRoutine(w.WaitOnce([] { return NextFrame(); })); }, "1", "1",
       "1"},
      {"no seconds", [](Walker& w) { w.StartRoutine(w.WaitOnce([] { return Seconds(0); })); }, "1", "1", "1"},
      {"seconds", [](Walker& w) { w.StartRoutine(w.WaitOnce([] { return Seconds(0.1f); })); }, "5", "10", ""},
      {"real", [](Walker& w) { w.StartRoutine(w.WaitOnce([] { return RealSeconds(0.1f); })); }, "5", "5",
       "5"},
      {"until", [&](Walker& w) { w.StartRoutine(w.WaitOnce([&] { return Until(thirdTime); })); }, "3", "3",
       "3"},
      {"frame end", [](Walker& w) { w.StartRoutine(w.WaitOnce([] { return FrameEnd(); })); }, "1", "1", "1"},
  };
  for (const Case& one : cases) {
    for (const auto& [scale, frame] : {std::pair(1.0f, one.frame), std::pair(0.5f, one.frameAtHalfSpeed),
                                       std::pair(0.0f, one.frameAtStandstill)}) {
      SCOPED_TRACE(std::string(one.what) + " at speed " + std::to_string(scale));
      asked = 0;
      Time::SetScale(scale);
      Walker& fresh = Create("fresh").Add<Walker>();
      one.start(fresh);
      EXPECT_EQ(fresh.steps, "");
      Play(1);
      EXPECT_EQ(fresh.steps, frame);
    }
  }
}

TEST_F(RoutineTest, RunsImmediatelyToItsFirstWaitAndThenInOrder) {
  const RoutineHandle first = walker.StartRoutine(walker.Nested("a"));
  RoutineHandle second = walker.StartRoutine(walker.Nested("b"));
  EXPECT_EQ(walker.steps, "a1b1");
  PlayFrame();
  // Both inner routines write their 2, in the order in which they were started.
  EXPECT_EQ(walker.steps, "a1b122");
  walker.StopRoutine(second);
  EXPECT_TRUE(first && !second);
  PlayFrame();
  // The inner Count ends and the outer routine goes on in the same frame, without losing one to
  // the nesting.
  EXPECT_EQ(walker.steps, "a1b122a");
  EXPECT_FALSE(first);
}

TEST_F(RoutineTest, EndsWithItsOwner) {
  struct Case {
    const char* what;
    std::function<void(Walker& owner, Walker& other)> act;
    std::string steps;
  };
  // A hidden owner ends its routines for good, even if it is shown again at once, but switching
  // off just the component doesn't. Destroy takes effect at the end of the frame, which leaves
  // time for one more step, hence "12".
  const std::vector<Case> cases{
      {"only switched off", [](Walker& owner, Walker&) { owner.SetEnabled(false); }, "123"},
      {"hidden", [](Walker& owner, Walker&) { owner.Owner().SetActive(false); }, "1"},
      {"hidden and shown",
       [](Walker& owner, Walker&) { owner.Owner().SetActive(false), owner.Owner().SetActive(true); }, "1"},
      {"ended at once", [](Walker& owner, Walker&) { DestroyNow(&owner.Owner()); }, "1"},
      {"component ended", [](Walker& owner, Walker&) { Destroy(&owner); }, "12"},
      {"all stopped", [](Walker& owner, Walker&) { owner.StopRoutines(); }, "1"},
      {"the object whose method runs is hidden",
       [](Walker&, Walker& other) { other.Owner().SetActive(false); }, "123"},
      {"the object whose method runs ended", [](Walker&, Walker& other) { DestroyNow(&other.Owner()); }, "1"},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    Walker& owner = Create("owner").Add<Walker>();
    Walker& other = Create("other").Add<Walker>();
    std::string steps;
    // `other` may be destroyed, so copy its text.
    const auto note = [&] { steps = other.steps; };
    // `owner` runs a routine whose steps are written to `other`, so the cases can hide or destroy
    // either one separately.
    owner.StartRoutine(other.Count(3));
    note();
    one.act(owner, other);
    const Ref<Walker> alive = &other;
    for (int frame = 0; frame < 4; ++frame) {
      PlayFrame();
      if (alive) note();
    }
    EXPECT_EQ(steps, one.steps);
  }
}

TEST_F(RoutineTest, DeactivatingItsObjectStopsItAtTheNextWait) {
  const RoutineHandle routine = walker.StartRoutine(walker.HideItself());
  Play(0.1f);
  EXPECT_EQ(walker.steps, "on");
  EXPECT_FALSE(routine);
  EXPECT_FALSE(walker.StartRoutine(walker.Count(1))) << "an inactive object must not start routines";
  // The refused routine hasn't even run to its first wait, or "1" would follow.
  EXPECT_EQ(walker.steps, "on");
}

TEST_F(RoutineTest, ExceptionsEndTheRoutineUnlessCaught) {
  ExpectError("lost");
  const RoutineHandle broken = walker.StartRoutine(walker.Fail());
  walker.StartRoutine(walker.Catch());
  Play(0.1f);
  EXPECT_FALSE(broken);
  // Comes from Catch: an exception in an awaited routine is thrown on at the co_await of the
  // waiting one.
  EXPECT_EQ(walker.steps, "lost");
}

TEST_F(RoutineTest, WaitingRoutinesContinueIfTheOtherOnesObjectIsDestroyed) {
  Walker& other = Create("other").Add<Walker>();
  walker.StartRoutine(walker.WaitFor(other));
  PlayFrame();
  // Count(100) would need 100 frames. The waiting routine continues within 5, because the awaited
  // one ends with its object.
  Destroy(&other.Owner());
  Play(0.1f);
  EXPECT_EQ(walker.steps, "alone");
}
