// The game's main program: opens the stores, loads the first scene and runs frames until the game quits.
#include <csignal>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "content/content.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/scene/application.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/storage/resources.h"
#include "engine/storage/stores.h"
#include "engine/world.h"

namespace {

constexpr double kFrameLength = 1.0 / 60;
constexpr const char* kUsage =
    "usage: rookfall [--data DIR] [--seconds N]\n"
    "  --data DIR   the player's folder, so that two players can run on one machine\n"
    "  --seconds N  ends the game after N seconds\n";

struct Options {
  std::filesystem::path playerFolder;
  double seconds = std::numeric_limits<double>::infinity();
};

std::filesystem::path DefaultPlayerFolder() {
  const auto variable = [](const char* name) {
    const char* value = std::getenv(name);
    return std::filesystem::path(value ? value : "");
  };
  const auto data = variable("XDG_DATA_HOME");
  return (data.is_absolute() ? data : variable("HOME") / ".local" / "share") / "rookfall";
}

// None, with a message, when they make no sense.
std::optional<Options> ReadOptions(std::span<char*> arguments) {
  Options options{.playerFolder = DefaultPlayerFolder()};
  for (std::size_t i = 0; i < arguments.size(); i += 2) {
    const std::string name = arguments[i];
    const std::string value = i + 1 < arguments.size() ? arguments[i + 1] : "";
    const std::optional<double> seconds = ToDouble(value);
    if (name == "--data" && !value.empty()) {
      options.playerFolder = value;
    } else if (name == "--seconds" && seconds && *seconds >= 0) {
      options.seconds = *seconds;
    } else {
      const bool known = name == "--data" || name == "--seconds";
      std::fprintf(stderr, known ? "%s needs a value\n%s" : "unknown option %s\n%s", name.c_str(), kUsage);
      return {};
    }
  }
  return options;
}

volatile std::sig_atomic_t askedToEnd = 0;

void EndOnSignals() {
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { askedToEnd = 1; });
}

void RunUntilQuit(double seconds) {
  const Clock& clock = Clock::Shared();
  const double start = clock.RealSeconds();
  double lastFrame = start;
  while (!Application::HasQuit()) {
    const double now = clock.RealSeconds();
    Frame::Run(static_cast<float>(now - lastFrame));
    lastFrame = now;
    if (askedToEnd || now - start >= seconds) Application::Quit();
    const double rest = now + kFrameLength - clock.RealSeconds();
    if (rest > 0) std::this_thread::sleep_for(std::chrono::duration<double>(rest));
  }
}

}

int main(int count, char** arguments) {
  const auto options = ReadOptions({arguments + 1, arguments + count});
  if (!options) return 2;
  EndOnSignals();

  Stores::Open(options->playerFolder);
  Resources::AddFileKinds();
  StartWorld();
  RegisterContent();
  Scenes::OnChanged.Add(
      [](const SceneInfo&, const SceneInfo& next) { Log::Write("Scene " + next.name + " loaded"); });
  Scenes::Load(0);
  RunUntilQuit(options->seconds);
}
