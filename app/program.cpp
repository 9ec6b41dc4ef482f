#include "app/program.h"

#include <pwd.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>

#include "engine/base/text.h"
#include "engine/storage/files.h"

namespace {

constexpr int kShortestCup = 20;  // minutes; nobody can start a match in the last eight

volatile std::sig_atomic_t askedToEnd = 0;

void AskToEnd(int) {
  askedToEnd = 1;
}

}

Switch CupSwitch(int& minutes) {
  return {.name = "--cup",
          .take =
              [&minutes](const std::string& value) {
                minutes = ToInt(value).value_or(0);
                return minutes >= kShortestCup;
              },
          .needs = "at least 20 minutes: in the last 8 of a tournament, nobody can start a match"};
}

bool ReadSwitches(std::span<char*> arguments, const std::vector<Switch>& switches, const char* usage) {
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string name = arguments[i];
    if (name == "--help") {
      std::fputs(usage, stdout);
      std::exit(0);
    }
    const auto known =
        std::find_if(switches.begin(), switches.end(), [&](const Switch& one) { return one.name == name; });
    const bool hasValue = known != switches.end() && !known->alone;
    const std::string value = hasValue && i + 1 < arguments.size() ? arguments[++i] : "";
    if (known != switches.end() && hasValue == !value.empty() && known->take(value)) continue;
    const std::string problem =
        known != switches.end() ? name + " needs " + known->needs : "unknown option " + name;
    std::fprintf(stderr, "%s\n%s", problem.c_str(), usage);
    return false;
  }
  return true;
}

std::filesystem::path DefaultFolder(const std::string& program) {
  const auto variable = [](const char* name) {
    const char* value = std::getenv(name);
    return std::filesystem::path(value ? value : "");
  };
  const auto data = variable("XDG_DATA_HOME");
  if (data.is_absolute()) return data / program;
  const auto place = std::filesystem::path(".local") / "share" / program;
  auto home = variable("HOME");
  // System services are started without HOME. They use the same data as when started by hand, unless an older
  // version has left some in their working directory.
  if (!home.is_absolute() && !Files::Exists(home / place)) {
    if (const passwd* user = getpwuid(getuid())) home = user->pw_dir;
  }
  return home / place;
}

void EndOnSignals() {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, AskToEnd);
  // The terminal was closed. Programs started with nohup ignore that, and must continue to.
  if (std::signal(SIGHUP, AskToEnd) == SIG_IGN) std::signal(SIGHUP, SIG_IGN);
  std::signal(SIGPIPE, [](int) {});  // the program that reads the log may end first
}
bool AskedToEnd() {
  return askedToEnd != 0;
}
