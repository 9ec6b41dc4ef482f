// Events for the analytics service, which may reject them, limit their number or be unavailable.
#include "game/account/analytics/analytics_queue.h"

#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/storage/settings.h"
#include "tests/game/account/analytics/analytics_log.h"

namespace {

// Queues events while the tests switch the connection and the service's answers, then reads from
// the log what arrived and in which order. A new queue is made by the first Instance() call after
// StartAgain(), and only then does it read the stored events.
constexpr const char* kStored = "NorvelAnalyticsEvents";

class AnalyticsQueueTest : public WorldTest {
 protected:
  static void Add(std::initializer_list<const char*> names) {
    for (const char* name : names) NorvelAnalyticsEventManager::Instance()->AddEvent(name);
  }
  static void StartAgain() { DestroyNow(&NorvelAnalyticsEventManager::Instance()->Owner()); }
  AnalyticsLog log;
};

TEST_F(AnalyticsQueueTest, EventsWaitForTheConnectionAndAreSentAtIntervals) {
  log.isOnline = false;
  Add({"a", "b"});
  Play(5);
  EXPECT_EQ(log.New(), "");
  log.isOnline = true;
  while (log.New().empty()) PlayFrame();
  // The loop above stops in the frame in which "a" arrived, so the interval is measured from
  // there: "b" is missing after 0.16 seconds and there after 0.26.
  Play(0.16f);
  EXPECT_EQ(log.New(), "");
  Play(0.1f);
  EXPECT_EQ(log.New(), "b ");
}

TEST_F(AnalyticsQueueTest, ARefusedEventIsSentAgainFirst) {
  Analytics::AnswerWith(AnalyticsResult::Failed);
  Add({"a", "b"});
  Play(3);
  Analytics::AnswerWith(AnalyticsResult::Success);
  Play(1);
  EXPECT_EQ(log.New(), "a b ");

  Analytics::AnswerWith(AnalyticsResult::TooManyRequests);
  Add({"c", "d"});
  Play(1);
  Analytics::AnswerWith(AnalyticsResult::Success);
  // Unlike after a plain failure, a service that accepts events again isn't enough here: the queue
  // first sits out a long pause.
  Frame::Run(3590);
  Play(1);
  EXPECT_EQ(log.New(), "");
  Play(15);
  EXPECT_EQ(log.New(), "c d ");
}

TEST_F(AnalyticsQueueTest, UnsentEventsAreSavedDuringAPause) {
  log.isOnline = false;
  Add({"a", "b"});
  Application::SetPaused(true);
  StartAgain();
  log.isOnline = true;
  // This call creates the new queue, which takes over the saved "a" and "b" before it adds "c",
  // and removes the stored copy.
  Add({"c"});
  EXPECT_FALSE(Settings::Has(kStored));
  Play(5);
  EXPECT_EQ(log.New(), "a b c ");
}

TEST_F(AnalyticsQueueTest, ADamagedStoreStartsEmpty) {
  for (const char* damaged : {"[{\"Name\":", "{}", "[7]", ""}) {
    StartAgain();
    Settings::SetText(kStored, damaged);
    Add({"a"});
    EXPECT_FALSE(Settings::Has(kStored));
    Play(3);
    EXPECT_EQ(log.New(), "a ") << damaged;
  }
}

}
