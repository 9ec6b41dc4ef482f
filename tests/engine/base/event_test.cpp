/*
 * Checks which handlers an event calls, in which order and with which arguments, also when
 * handlers change the event, end their owner or throw. Handlers write what they receive into one
 * shared list, so its contents show both the calls and their order.
 */
#include "engine/base/event.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

class Listener : public Object {
 public:
  explicit Listener(std::vector<std::string>& heard) : heard_(heard) {}
  void Hear(int number) { heard_.push_back(std::to_string(number)); }
  void HearText(std::string text) { heard_.push_back(text); }
  void HearNothing() const { heard_.push_back("-"); }
  void Fail(int) { throw std::runtime_error("deaf"); }
  // Changes the event from within one of its own handlers. The pointer must be set before the
  // event is raised.
  void LeaveAndJoin(int) {
    event->Remove(this, &Listener::Hear);
    event->Add(this, &Listener::HearNothing);
  }
  // Makes the listener count as destroyed for the event while its memory stays valid for the test.
  void End() { EndReferences(); }
  Event<int>* event = nullptr;

 private:
  std::vector<std::string>& heard_;
};

struct Events : testing::Test {
  // Declared before the listeners because they keep a reference to it.
  std::vector<std::string> heard;
  Listener listener{heard}, other{heard};
  Event<int> event;
};

TEST_F(Events, CallMethodsWithEventArgumentsBoundOnesOrNone) {
  event.Add(&listener, &Listener::Hear);
  // The bound text takes the place of the event's number, which this handler doesn't receive.
  event.Add(&listener, &Listener::HearText, "bound");
  event.Add(&listener, &Listener::HearNothing);
  event.Add([this](int number) { heard.push_back("f" + std::to_string(number)); });
  event.Raise(7);
  EXPECT_THAT(heard, ElementsAre("7", "bound", "-", "f7"));
}

TEST_F(Events, RemoveTheNewestMatchingHandler) {
  event.Add(&listener, &Listener::Hear);
  event.Add(&other, &Listener::HearNothing);
  event.Add(&listener, &Listener::Hear);
  // Takes away the third handler and keeps the first. If the oldest one went instead, the result
  // would be "-", "1".
  event.Remove(&listener, &Listener::Hear);
  event.Remove(&other, &Listener::Hear);  // was never added
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre("1", "-"));
}

TEST_F(Events, UseTheHandlersFromTheStartOfTheRaise) {
  listener.event = &event;
  event.Add(&listener, &Listener::LeaveAndJoin);
  event.Add(&listener, &Listener::Hear);
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre("1"))
      << "a listener removed during the event is still called, one added during it isn't";
  // LeaveAndJoin adds HearNothing a second time here, but only the one from the first raise is
  // called, hence a single "-".
  event.Raise(2);
  EXPECT_THAT(heard, ElementsAre("1", "-"));
}

TEST_F(Events, SkipDestroyedOwnersEvenDuringTheRaise) {
  // Unlike a removed handler, one whose owner ends during the raise is skipped, so the owner is
  // checked right before the call and not just at the start.
  event.Add([this](int) { other.End(); });
  event.Add(&other, &Listener::Hear);
  event.Add(&listener, &Listener::Hear);
  event.Raise(1);
  EXPECT_THAT(heard, ElementsAre("1"));
}

TEST_F(Events, ContinueAfterAHandlerThatThrows) {
  std::vector<std::string> lines;
  Log::SetHook([&lines](Log::Kind kind, const std::string& text, const Log::StackTrace&) {
    EXPECT_EQ(kind, Log::Kind::Exception);
    lines.push_back(text);
  });
  event.Add(&listener, &Listener::Fail);
  event.Add(&other, &Listener::Hear);
  event.Raise(1);
  // The hook refers to a local list, so it has to go before the test returns.
  Log::SetHook({});
  EXPECT_THAT(heard, ElementsAre("1"));
  EXPECT_THAT(lines, ElementsAre("Listener: std.runtime_error: deaf"));
}

TEST_F(Events, SnapshotsKeepTheHandlersOfTheirTime) {
  event.Add(&listener, &Listener::Hear);
  const std::function<void(int)> snapshot = event.Snapshot();
  event.Clear();
  EXPECT_TRUE(event.Empty());
  snapshot(3);
  EXPECT_THAT(heard, ElementsAre("3"));
}

}
