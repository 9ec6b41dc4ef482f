/*
 * Chooses between a room server in this process and one reached over the network, then has every
 * frame receive and send room messages. An invalid address returns before the service or the
 * frame's steps are set.
 */
#include "app/rooms.h"

#include "app/server_address.h"
#include "engine/scene/frame.h"
#include "services/device/remote_settings.h"
#include "services/rooms/client.h"
#include "services/rooms/enet_link.h"
#include "services/rooms/local_link.h"

namespace {

constexpr int kSecondsAlone = 5;  // short, because nobody else can join a match in this process

}

bool StartRooms(const std::string& serverAddress, TicketCheck check) {
  if (serverAddress.empty()) {
    RemoteSettings::Set("LoadingMatchTime", kSecondsAlone);
    // Static, because the functions registered below use the server after this call has returned.
    static LocalRoomServer server(Clock::Shared(), std::move(check));
    Rooms::SetService([] { return server.Open(); });
    Frame::At(Phase::Messages, [] { server.Run(); });
  } else {
    const auto address = ReadServerAddress(serverAddress);
    if (!address) return false;
    Rooms::SetService(
        [address = *address] { return OpenEnetLink(address.host, address.port, Clock::Shared()); });
  }
  Frame::At(Phase::Messages, Rooms::Receive);
  Frame::At(Phase::Sending, Rooms::Send);
  return true;
}
