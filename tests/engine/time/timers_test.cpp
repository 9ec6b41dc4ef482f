/*
 * Tests the named timers of components and the work posted to the main thread. Ticker counts its
 * calls and can run a function inside them, which lets the tests restart or stop a timer from its
 * own call. Both timers and posted work run while frames are played.
 */
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/time/main_thread.h"
#include "engine/time/time.h"
#include "tests/support/world_test.h"

#include <thread>

namespace {

class Ticker : public Component {
 public:
  int ticks = 0;
  std::function<void()> onTick;
  void Tick() {
    ++ticks;
    if (onTick) onTick();
  }
};

}

class TimersTest : public WorldTest {
 protected:
  Ticker& ticker = Create("ticker").Add<Ticker>();
};

TEST_F(TimersTest, FireOnceForEachPeriodThatHasPassed) {
  struct Case {
    float first, period, scale, played;
    int ticks;
  };
  // A timer catches up within one frame: with 0.01 and 0.005 it is due at 0.01, 0.015 and 0.02 s,
  // so a single frame gives 3 calls. At speed 0 even a timer without delay doesn't fire.
  for (const Case& one : std::vector<Case>{{0.1f, 0, 1, 1, 1},
                                           {0, 0, 1, 0.02f, 1},
                                           {0.1f, 0.1f, 1, 1, 10},
                                           {0.5f, 0.1f, 1, 1, 6},
                                           {0.01f, 0.005f, 1, 0.02f, 3},
                                           {0.1f, 0.1f, 0.5f, 1, 5},
                                           {0, 0.1f, 0, 1, 0}}) {
    SCOPED_TRACE(one.ticks);
    Time::SetScale(one.scale);
    ticker.ticks = 0;
    ticker.StartTimer("tick", one.first, one.period, &Ticker::Tick);
    EXPECT_EQ(ticker.ticks, 0) << "the timer must not call its function while it is being started";
    Play(one.played);
    EXPECT_EQ(ticker.ticks, one.ticks);
    EXPECT_EQ(ticker.TimerRuns("tick"), one.period > 0);
    ticker.StopTimer("tick");
  }
}

TEST_F(TimersTest, ARestartedTimerFiresOnce) {
  ticker.StartTimer("tick", 0.1f, 0, &Ticker::Tick);
  Play(0.08f);
  // Starting under the same name replaces the first timer, which would have fired after 0.1 of the
  // 0.16 s played.
  ticker.StartTimer("tick", 0.1f, 0, &Ticker::Tick);
  Play(0.08f);
  EXPECT_EQ(ticker.ticks, 0);
  // Calls 1 and 2 restart the timer, call 3 lets its period of 0.02 s go on, and call 4 stops it.
  // A restart must survive the end of the call that made it.
  ticker.onTick = [&] {
    // Called by the timer itself.
    if (ticker.ticks < 3) ticker.StartTimer("tick", 0.1f, 0.02f, &Ticker::Tick);
    if (ticker.ticks == 4) ticker.StopTimer("tick");
  };
  Play(1);
  EXPECT_EQ(ticker.ticks, 4);
}

TEST_F(TimersTest, RunWhileInactiveAndEndWithTheComponent) {
  int ticks = 0;
  // Counts outside the ticker, which no longer exists when the count is last read.
  ticker.onTick = [&] { ++ticks; };
  ticker.StartTimer("tick", 0.02f, 0.02f, &Ticker::Tick);
  ticker.Owner().SetActive(false);
  PlayFrame();
  EXPECT_EQ(ticks, 1);
  Destroy(&ticker);
  Play(0.1f);
  EXPECT_EQ(ticks, 2) << "the timer must stop at the end of the frame in which it is destroyed";
}

TEST_F(TimersTest, PostedWorkRunsInTheNextFrameInOrder) {
  std::string order;
  const auto here = std::this_thread::get_id();
  std::thread([&] {
    MainThread::Post([&] {
      order += std::this_thread::get_id() == here ? "a" : "?";
      // Posted while the queue is being worked off, so it has to wait for the following frame.
      MainThread::Post([&] { order += "c"; });
    });
    MainThread::Post([&] { order += "b"; });
  }).join();
  EXPECT_EQ(order, "");
  PlayFrame();
  EXPECT_EQ(order, "ab");
  PlayFrame();
  EXPECT_EQ(order, "abc");
}
