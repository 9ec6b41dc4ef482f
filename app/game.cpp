// The game's main program: opens the stores, loads the first scene and runs frames until the game quits.
#include <filesystem>
#include <thread>

#include "app/program.h"
#include "app/rooms.h"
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
    "usage: rookfall [--data DIR] [--seconds N] [--server ADDRESS]\n"
    "  --data DIR        the player's folder, so that two players can run on one machine\n"
    "  --seconds N       ends the game after N seconds\n"
    "  --server ADDRESS  plays with others at host:port instead of alone\n";

struct Options {
  std::filesystem::path playerFolder;
  double seconds = std::numeric_limits<double>::infinity();
  std::string server;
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
  Options options{.playerFolder = DefaultPlayerFolder(), .server = {}};
  const auto takeFolder = [&](const std::string& value) { return options.playerFolder = value, true; };
  const auto takeSeconds = [&](const std::string& value) {
    options.seconds = ToDouble(value).value_or(-1);
    return options.seconds >= 0;
  };
  const auto takeServer = [&](const std::string& value) { return options.server = value, true; };
  const std::vector<Switch> switches{
      {"--data", takeFolder}, {"--seconds", takeSeconds}, {"--server", takeServer}};
  if (!ReadSwitches(arguments, switches, kUsage)) return {};
  return options;
}

// The backend takes the tickets that it has given. It isn't hosted here yet, so nobody has one.
bool TakeTicket(std::string_view, std::string_view, std::string_view) {
  return false;
}

void RunUntilQuit(double seconds) {
  const Clock& clock = Clock::Shared();
  const double start = clock.RealSeconds();
  double lastFrame = start;
  while (!Application::HasQuit()) {
    const double now = clock.RealSeconds();
    Frame::Run(static_cast<float>(now - lastFrame));
    lastFrame = now;
    if (AskedToEnd() || now - start >= seconds) Application::Quit();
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
  if (!StartRooms(options->server, TakeTicket)) {
    Log::Error("The server's address must look like host:port: " + options->server);
    return 2;
  }
  RegisterContent();
  Scenes::OnChanged.Add(
      [](const SceneInfo&, const SceneInfo& next) { Log::Write("Scene " + next.name + " loaded"); });
  Scenes::Load(0);
  RunUntilQuit(options->seconds);
}
