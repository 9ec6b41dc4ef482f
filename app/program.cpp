#include "app/program.h"

#include <csignal>
#include <cstdio>

namespace {

volatile std::sig_atomic_t askedToEnd = 0;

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
    std::fprintf(stderr,
                 known != switches.end() ? "%s needs a value that makes sense\n%s" : "unknown option %s\n%s",
                 name.c_str(), usage);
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
  return (data.is_absolute() ? data : variable("HOME") / ".local" / "share") / program;
}

void EndOnSignals() {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { askedToEnd = 1; });
}
bool AskedToEnd() {
  return askedToEnd != 0;
}
