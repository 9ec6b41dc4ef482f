#include "app/rooms.h"

#include "engine/base/text.h"
#include "engine/scene/frame.h"
#include "services/device/remote_settings.h"
#include "services/rooms/client.h"
#include "services/rooms/enet_link.h"
#include "services/rooms/local_link.h"

namespace {

constexpr int kSecondsAlone = 5;  // nobody can come to a match in this process

struct Address {
  std::string host;
  int port = 0;
};

// The backend's address names the rooms too: "http://host:port" or "host:port".
std::optional<Address> ReadAddress(std::string_view text) {
  if (const auto scheme = text.find("://"); scheme != text.npos) text.remove_prefix(scheme + 3);
  text = text.substr(0, text.find('/'));
  const auto colon = text.find(':');
  if (colon == 0 || colon == text.npos) return {};
  const auto port = ToInt(text.substr(colon + 1));
  if (!port || *port < 1 || *port > 65535) return {};
  return Address{std::string(text.substr(0, colon)), *port};
}

}

bool StartRooms(const std::string& serverAddress, TicketCheck check) {
  if (serverAddress.empty()) {
    RemoteSettings::Set("LoadingMatchTime", kSecondsAlone);
    static LocalRoomServer server(Clock::Shared(), std::move(check));
    Rooms::SetService([] { return server.Open(); });
    Frame::At(Phase::Messages, [] { server.Run(); });
  } else {
    const auto address = ReadAddress(serverAddress);
    if (!address) return false;
    Rooms::SetService(
        [address = *address] { return OpenEnetLink(address.host, address.port, Clock::Shared()); });
  }
  Frame::At(Phase::Messages, Rooms::Receive);
  Frame::At(Phase::Sending, Rooms::Send);
  return true;
}
