// The server program. Hosts the services for several players, until it is asked to end or its data is lost.
// Rooms use UDP, the backend and the tournaments HTTP, with the same port number.
#include <condition_variable>
#include <thread>

#include "app/program.h"
#include "app/service_host.h"
#include "engine/base/text.h"
#include "engine/net/http_server.h"
#include "engine/scene/application.h"
#include "engine/storage/resources.h"
#include "services/rooms/enet_link.h"

namespace {

constexpr int kUsualPort = 7700;
constexpr double kTurn = 0.1;                            // seconds between checks whether to end
constexpr auto kBetweenLooks = std::chrono::seconds(1);  // between saves and checks of the data
constexpr HostOptions kLimits{.requestsOfPlayer = 200,
                              .requestsOfAddress = 2000,
                              .newcomersOfAddress = 200,
                              .waitsForDisk = true,
                              .hostsRooms = true};
constexpr const char* kUsage =
    "usage: rookfall-server [options]\n"
    "  --port N            uses this port, 7700 by default; 0 chooses a free one\n"
    "  --data DIR          stores accounts and tournaments in this folder\n"
    "  --cup N             starts a tournament every N minutes, at least 20, instead of once a week\n"
    "  --certificate FILE  uses HTTPS with this certificate, a PEM file; needs --key\n"
    "  --key FILE          the certificate's private key, a PEM file\n";

struct Options {
  int port = kUsualPort;
  std::filesystem::path folder = DefaultFolder("rookfall-server");
  std::string certificate, key;
  int cup = 0;  // minutes
};

// Empty, with a message, if the arguments are invalid.
std::optional<Options> ReadOptions(std::span<char*> arguments) {
  Options options;
  const auto takePort = [&](const std::string& value) {
    options.port = ToInt(value).value_or(-1);
    return options.port >= 0 && options.port <= 65535;
  };
  const std::vector<Switch> switches{
      {"--port", takePort},
      {"--data", [&](const std::string& value) { return options.folder = value, true; }},
      CupSwitch(options.cup),
      {"--certificate", [&](const std::string& value) { return options.certificate = value, true; }},
      {"--key", [&](const std::string& value) { return options.key = value, true; }}};
  if (!ReadSwitches(arguments, switches, kUsage)) return {};
  if (options.certificate.empty() == options.key.empty()) return options;
  Log::Error("--certificate and --key must be used together");
  return {};
}

// Games request this page to find out whether they can reach the server.
HttpAnswer StartPage(const HttpRequest& request) {
  if (!request.path.empty()) return {.status = 404};
  return {.status = 200,
          .body = Format("<title>{0} {1}</title>", Application::Name(), Application::VersionText()),
          .headers = {{"Content-Type", "text/html"}}};
}

void LookAfterData(ServiceHost& host, const std::stop_token& end) {
  std::mutex mutex;
  std::condition_variable_any ended;
  std::unique_lock lock(mutex);
  do {
    host.SaveData();
    host.KeepCopies();
  } while (!ended.wait_for(lock, end, kBetweenLooks, [&] { return end.stop_requested(); }));
}

int Serve(const Options& options) {
  Resources::AddFileKinds();
  EconomyContent economy = LoadEconomy();
  if (options.cup > 0) economy.tournaments.StartEvery(options.cup);
  ServiceHost host(options.folder, economy, kLimits);
  HttpServer web({.port = options.port,
                  .certificateFile = options.certificate,
                  .keyFile = options.key,
                  .refuse = [&](const HttpRequest& head) { return host.Refuse(head); }});
  web.Mount("/", StartPage);
  web.Mount("/backend", [&](const HttpRequest& request) { return host.AnswerBackend(request); });
  web.Mount("/tournaments/v1", [&](const HttpRequest& request) { return host.AnswerTournaments(request); });
  if (!web.Start()) return 1;
  // The HTTP server chooses the port first: if any free port will do, one that is free for TCP is usually
  // free for UDP, too. The reverse isn't true, because TCP ports remain in use for a minute.
  EnetRoomServer rooms(web.Port(), Clock::Shared(), [&](auto application, auto player, auto ticket) {
    return host.TakeRoomTicket(application, player, ticket);
  });
  rooms.Tell([&](const std::string& player, bool inRoom) { host.NoteStay(player, inRoom); });
  rooms.SetAccess(host.AccessToRooms());
  if (options.certificate.empty())
    Log::Warning("There is no certificate: others on the network can read what players and this server send");
  Log::Write(Format("Rooms on UDP port {0}", rooms.Port()));
  // A separate thread, so that the rooms never wait.
  const std::jthread housekeeping([&](const std::stop_token& end) { LookAfterData(host, end); });
  while (!AskedToEnd() && !host.IsDataLost()) rooms.Run(kTurn);
  return host.IsDataLost() ? 1 : 0;
}

}

int main(int count, char** arguments) {
  Log::TellTimes();
  const auto options = ReadOptions({arguments + 1, arguments + count});
  if (!options) return 2;
  EndOnSignals();
  try {
    return Serve(*options);
  } catch (const std::exception& failure) {
    Log::Error(failure.what());
    return 1;
  }
}
