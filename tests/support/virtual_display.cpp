#include "tests/support/virtual_display.h"

#include <gtest/gtest.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#if defined(__SANITIZE_ADDRESS__)
#include <sanitizer/lsan_interface.h>
#endif

namespace {

// The system's display and graphics libraries keep some memory until the end.
void ForgiveLeaks(bool forgive) {
#if defined(__SANITIZE_ADDRESS__)
  forgive ? __lsan_disable() : __lsan_enable();
#else
  (void)forgive;
#endif
}

}

// Xvfb selects a free display number, and writes it to the pipe once it is ready. It also ends if the test
// crashes. Without -noreset, it would restart when the last window closes, and refuse a window opened at that
// moment.
VirtualDisplay::VirtualDisplay() {
  int ends[2];
  if (pipe(ends) != 0) throw std::runtime_error("no pipe for Xvfb");
  const std::string end = std::to_string(ends[1]);
  const char* arguments[] = {"setpriv",   "--pdeathsig", "TERM", "Xvfb",        "-displayfd",
                             end.c_str(), "-screen",     "0",    "1280x720x24", "-nolisten",
                             "tcp",       "-noreset",    nullptr};
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addclose(&actions, ends[0]);
  posix_spawn_file_actions_addopen(&actions, STDERR_FILENO, "/dev/null", 1, 0);
  posix_spawnp(&process_, arguments[0], &actions, nullptr, const_cast<char**>(arguments), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(ends[1]);
  ForgiveLeaks(true);
  std::string number;
  for (char digit = 0; read(ends[0], &digit, 1) == 1 && digit != '\n';) number += digit;
  close(ends[0]);
  EXPECT_FALSE(number.empty()) << "Xvfb doesn't start";
  setenv("DISPLAY", (":" + number).c_str(), true);
}

VirtualDisplay::~VirtualDisplay() {
  ForgiveLeaks(false);
  if (process_ <= 0) return;
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
}
