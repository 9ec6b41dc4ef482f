#include "services/rooms/enet_host.h"

#include <enet/time.h>
#include <time.h>

namespace {

// All hosts in a process share ENet's clock, and may all correct it: they set it to the same time.
void CorrectEnetClock() {
  constexpr enet_uint32 kTolerance = 100;  // ms; ENet ignores confirmations if its clock goes back
  const enet_uint32 shown = enet_time_get();
  timespec boot{};
  clock_gettime(CLOCK_BOOTTIME, &boot);  // read last, so that an interruption can't make it old
  const auto now = static_cast<enet_uint32>(boot.tv_sec * 1000 + boot.tv_nsec / 1'000'000);
  if (ENET_TIME_DIFFERENCE(now, shown) > kTolerance) enet_time_set(now);
}

}

EnetHost MakeEnetHost(const ENetAddress* address, std::size_t peers, std::size_t waitingBytes) {
  [[maybe_unused]] static const int ready = enet_initialize();
  EnetHost host(enet_host_create(address, peers, kChannels, 0, 0));
  if (!host) return host;
  host->maximumPacketSize = Limits::kPassedOnBytes;
  host->maximumWaitingData = waitingBytes;
  if (address) {  // a service
    // Holds the traffic of one turn of a full service. The system may grant less.
    constexpr int kBuffer = 4 * 1024 * 1024;
    enet_socket_set_option(host->socket, ENET_SOCKOPT_RCVBUF, kBuffer);
    enet_socket_set_option(host->socket, ENET_SOCKOPT_SNDBUF, kBuffer);
  }
  return host;
}

void SetPatience(ENetPeer& peer, const Limits& limits) {
  constexpr double kPingsUntilLost = 20;
  const auto milliseconds = static_cast<enet_uint32>(limits.untilLinkLost * 1000);
  enet_peer_timeout(&peer, 0, milliseconds, milliseconds);
  enet_peer_ping_interval(&peer, static_cast<enet_uint32>(milliseconds / kPingsUntilLost));
}

int ServeEnet(ENetHost& host, ENetEvent& event) {
  CorrectEnetClock();
  return enet_host_service(&host, &event, 0);
}

void FlushEnet(ENetHost& host) {
  CorrectEnetClock();
  enet_host_flush(&host);
}

void RepeatSoon(ENetPeer& peer) {
  constexpr enet_uint32 kPatience = 500;  // ms above the usual round trip; less would overload slow lines
  ENetList& unconfirmed = peer.sentReliableCommands;
  if (enet_list_empty(&unconfirmed)) return;
  const enet_uint32 now = enet_time_get();
  const enet_uint32 longest = peer.roundTripTime + 4 * peer.roundTripTimeVariance + kPatience;
  const bool isSilent = now - peer.lastReceiveTime > longest;
  const auto& latest = *static_cast<const ENetOutgoingCommand*>(enet_list_back(&unconfirmed));
  if (isSilent && now - latest.sentTime < kPatience) return;  // it is already testing the connection
  for (ENetListIterator at = enet_list_begin(&unconfirmed); at != enet_list_end(&unconfirmed);
       at = enet_list_next(at)) {
    auto& command = *reinterpret_cast<ENetOutgoingCommand*>(at);
    command.roundTripTimeout = std::min(command.roundTripTimeout, longest);
    if (isSilent) break;
  }
  const auto& first = *reinterpret_cast<ENetOutgoingCommand*>(enet_list_begin(&unconfirmed));
  peer.nextTimeout = first.sentTime + first.roundTripTimeout;  // when ENet checks them again
}

ENetPacket* MakeEnetPacket(Delivery delivery, std::span<const std::byte> message) {
  // Without this flag for unreliable fragments, ENet would send long streams reliably.
  const enet_uint32 flags =
      delivery == Delivery::Newest ? ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT : ENET_PACKET_FLAG_RELIABLE;
  return enet_packet_create(message.data(), message.size(), flags);
}
