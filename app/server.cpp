// The server program: the hosted services for several players, until it is asked to end.
#include "app/program.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "services/rooms/enet_link.h"

namespace {

constexpr int kUsualPort = 7700;
constexpr double kTurn = 0.1;  // seconds until it looks whether it shall end
constexpr const char* kUsage =
    "usage: rookfall-server [--port N]\n"
    "  --port N  where players find it, 7700 by default; 0 takes any free one\n";

// The backend takes the tickets that it has given. It isn't hosted here yet, so nobody has one.
bool TakeTicket(std::string_view, std::string_view, std::string_view) {
  return false;
}

}

int main(int count, char** arguments) {
  int port = kUsualPort;
  const auto takePort = [&](const std::string& value) {
    port = ToInt(value).value_or(-1);
    return port >= 0 && port <= 65535;
  };
  if (!ReadSwitches({arguments + 1, arguments + count}, {{"--port", takePort}}, kUsage)) return 2;
  EndOnSignals();
  try {
    EnetRoomServer rooms(port, Clock::Shared(), TakeTicket);
    Log::Write(Format("Rooms on UDP port {0}", rooms.Port()));
    while (!AskedToEnd()) rooms.Run(kTurn);
  } catch (const std::runtime_error& failure) {
    Log::Error(failure.what());
    return 1;
  }
}
