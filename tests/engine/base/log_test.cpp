#include "engine/base/log.h"

#include <gmock/gmock.h>

#include <thread>

namespace {

using testing::ElementsAre;

struct LogHook : testing::Test {
  std::vector<std::string> lines;
  ~LogHook() override { Log::SetHook({}); }
};

TEST_F(LogHook, GetsLinesOfOtherThreadsOnTheMainThread) {
  const auto mainThread = std::this_thread::get_id();
  Log::SetHook([&](Log::Kind, const std::string& text, const Log::StackTrace&) {
    EXPECT_EQ(std::this_thread::get_id(), mainThread);
    lines.push_back(text);
  });
  std::thread([] { Log::Error("from afar"); }).join();
  EXPECT_TRUE(lines.empty());
  Log::DeliverFromOtherThreads();
  EXPECT_THAT(lines, ElementsAre("from afar"));
}

TEST_F(LogHook, IsNotCalledFromWithinItself) {
  Log::SetHook([&](Log::Kind, const std::string& text, const Log::StackTrace&) {
    lines.push_back(text);
    Log::Write("inner");
    throw std::runtime_error("a broken hook");
  });
  Log::Warning("first");
  Log::Warning("second");
  EXPECT_THAT(lines, ElementsAre("first", "second"));
}

TEST_F(LogHook, GetsTheMarksThatATerminalWouldShowAsLetters) {
  Log::SetHook([&](Log::Kind, const std::string& text, const Log::StackTrace&) { lines.push_back(text); });
  testing::internal::CaptureStderr();
  Log::Warning("<b><color=red>a < b</color></b>");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: a < b\n");
  EXPECT_THAT(lines, ElementsAre("<b><color=red>a < b</color></b>"));
}

TEST_F(LogHook, CanAskWhereALineCameFrom) {
  Log::SetHook(
      [&](Log::Kind, const std::string&, const Log::StackTrace& trace) { lines.push_back(trace()); });
  Log::Error("here");
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("Log.Write(")));
}

}
