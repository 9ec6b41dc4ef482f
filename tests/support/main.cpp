// If started by hand, the test programs run each test in its own process, as ./test does. The game and its
// services keep many static variables, which must not affect other tests. A single test runs in this process,
// where a debugger can find it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>

namespace {

// If there are several tests, this runs them all before the first would start, then ends the program.
class OneByOne : public testing::EmptyTestEventListener {
  void OnTestProgramStart(const testing::UnitTest& program) override {
    if (program.test_to_run_count() < 2) return;
    std::vector<std::string> failed;
    for (int i = 0; i < program.total_test_suite_count(); ++i) {
      const testing::TestSuite& suite = *program.GetTestSuite(i);
      for (int j = 0; j < suite.total_test_count(); ++j) {
        const testing::TestInfo& test = *suite.GetTestInfo(j);
        const std::string name = std::string(suite.name()) + "." + test.name();
        if (test.should_run() && !PassesApart(name)) failed.push_back(name);
      }
    }
    std::cout << program.test_to_run_count() - static_cast<int>(failed.size()) << " passed, " << failed.size()
              << " failed\n";
    for (const std::string& name : failed) std::cout << "  " << name << "\n";
    std::cout << std::flush;
    std::_Exit(failed.empty() ? 0 : 1);
  }

  void OnTestPartResult(const testing::TestPartResult& part) override {
    if (isApart_ && part.failed())
      std::cout << part.file_name() << ":" << part.line_number() << ": " << part.message() << "\n";
  }

  bool PassesApart(const std::string& test) {
    std::cout << std::flush;
    const pid_t child = fork();
    if (child == 0) std::exit(RunApart(test));
    int status = -1;
    const bool passes = child > 0 && waitpid(child, &status, 0) == child && status == 0;
    std::cout << (passes ? "passed: " : "FAILED: ") << test << "\n";
    return passes;
  }

  int RunApart(const std::string& test) {
    isApart_ = true;
    auto& listeners = testing::UnitTest::GetInstance()->listeners();
    delete listeners.Release(listeners.default_result_printer());
    GTEST_FLAG_SET(filter, test);
    return RUN_ALL_TESTS();
  }

  bool isApart_ = false;
};

}

int main(int count, char** arguments) {
  // Tests use one language and their own displays, regardless of the environment. If there is a display but
  // no message bus, as with `ssh -X`, SDL would search for one, and a system library would leak memory.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG", "SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"})
    unsetenv(name);
  testing::InitGoogleMock(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new OneByOne);  // deleted by the framework
  return RUN_ALL_TESTS();
}
