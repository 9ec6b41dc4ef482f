/*
 * Checks where log lines end up: on standard error and in a hook that the program can set. The
 * hook is shared by the whole process, so the fixture removes it after a test. Other cases cover
 * lines from other threads, a hook that logs or throws, a blocked terminal and the end of the
 * program.
 */
#include "engine/base/log.h"

#include <gmock/gmock.h>
#include <unistd.h>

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
  // Joining first proves that the line was already logged when the list is found empty: it waits
  // until the main thread asks for it.
  std::thread([] { Log::Error("from afar"); }).join();
  EXPECT_TRUE(lines.empty());
  Log::DeliverFromOtherThreads();
  EXPECT_THAT(lines, ElementsAre("from afar"));
}

TEST_F(LogHook, IsNotCalledFromWithinItself) {
  Log::SetHook([&](Log::Kind, const std::string& text, const Log::StackTrace&) {
    lines.push_back(text);
    // Passing this line to the hook again would recurse without end. The exception that follows
    // must neither reach the caller of Warning nor switch the hook off, as "second" shows.
    Log::Write("inner");
    throw std::runtime_error("a broken hook");
  });
  Log::Warning("first");
  Log::Warning("second");
  EXPECT_THAT(lines, ElementsAre("first", "second"));
}

TEST_F(LogHook, GetsMarkupThatTheTerminalDoesnt) {
  Log::SetHook([&](Log::Kind, const std::string& text, const Log::StackTrace&) { lines.push_back(text); });
  testing::internal::CaptureStderr();
  // The single "<" is followed by a space and isn't a tag, so it stays in the terminal's text.
  Log::Warning("<b><color=red>a < b</color></b>");
  EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: a < b\n");
  EXPECT_THAT(lines, ElementsAre("<b><color=red>a < b</color></b>"));
}

// A terminal that stops the output, for example after Ctrl+S.
TEST(Log, DoesntWaitForAPausedReaderAndCountsMissingLines) {
  int ends[2];
  ASSERT_EQ(pipe(ends), 0);
  const int before = dup(STDERR_FILENO);
  dup2(ends[1], STDERR_FILENO);
  // With its line break a line has 100 bytes, 200,000 in total. That is more than a pipe holds by
  // default on Linux, and nobody reads meanwhile, so a blocking write would hang the test here.
  for (int i = 0; i < 2000; ++i) Log::Write(std::string(99, 'x'));
  std::string seen(1 << 20, ' ');
  seen.resize(static_cast<std::size_t>(read(ends[0], seen.data(), seen.size())));
  EXPECT_EQ(seen.find("missing"), seen.npos);
  // Rounds down, so a line that was cut off in the middle counts as missing.
  const auto kept = seen.size() / 100;
  seen.resize(1000);
  // The first line that finds room again brings the note about the missing ones with it.
  Log::Write("at last");
  seen.resize(static_cast<std::size_t>(read(ends[0], seen.data(), seen.size())));
  // Restored before the reading end closes; otherwise later output would go to a pipe without a
  // reader.
  dup2(before, STDERR_FILENO);
  for (const int file : {ends[0], ends[1], before}) close(file);
  EXPECT_EQ(seen, "\n(" + std::to_string(2000 - kept) + " lines are missing here)\nat last\n");
}

TEST_F(LogHook, CanRequestAStackTrace) {
  Log::SetHook(
      [&](Log::Kind, const std::string&, const Log::StackTrace& trace) { lines.push_back(trace()); });
  Log::Error("here");
  EXPECT_THAT(lines, ElementsAre(testing::HasSubstr("Log.Write(")));
}

// Static variables are destroyed in the reverse order of their creation: here, first the lines that the hook
// writes to, then an object that logs a warning.
TEST_F(LogHook, IsntCalledOnceTheProgramEnds) {
  struct LastWord {
    ~LastWord() { Log::Warning("not saved"); }
  };
  const auto end = [] {
    // Created before the list and therefore destroyed after it. Calling the hook for its warning
    // would append to a destroyed list.
    static const LastWord word;
    static std::vector<std::string> heard;
    Log::SetHook([](Log::Kind, const std::string& text, const Log::StackTrace&) { heard.push_back(text); });
    Log::Write("saving");
    std::exit(0);
  };
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // runs the code in a new process
  EXPECT_EXIT(end(), testing::ExitedWithCode(0), "not saved");
}

}
