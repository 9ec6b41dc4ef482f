// Started by hand, the test programs do what ./test does: each test has a process of its own. The game and
// its services keep much for as long as their process runs, and it ends with the test. One test alone stays
// in this process, where a debugger finds it.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <iostream>

namespace {

// Takes over before the first test when there are several, and then never comes back.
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
  // Tests see one language and their own displays, whatever the desktop of whoever starts them. Where it has
  // a display but no message bus, as over `ssh -X`, SDL would look for one, and the system's library leaks
  // then.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG", "SDL_VIDEODRIVER", "DISPLAY", "WAYLAND_DISPLAY"})
    unsetenv(name);
  testing::InitGoogleMock(&count, arguments);
  testing::UnitTest::GetInstance()->listeners().Append(new OneByOne);  // the framework ends it
  return RUN_ALL_TESTS();
}
