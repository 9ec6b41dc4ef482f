// ENet code shared by both ends of the UDP transport.
#pragma once

#include <enet/enet.h>

#include "services/rooms/link.h"

// Streams have their own channel, so that they never wait for lost reliable messages.
inline constexpr std::size_t kChannels = 2;

struct EnetHostDeleter {
  void operator()(ENetHost* host) const { enet_host_destroy(host); }
};
using EnetHost = std::unique_ptr<ENetHost, EnetHostDeleter>;

struct EnetPacketDeleter {
  void operator()(ENetPacket* packet) const { enet_packet_destroy(packet); }
};
using EnetPacket = std::unique_ptr<ENetPacket, EnetPacketDeleter>;

EnetHost MakeEnetHost(const ENetAddress* address, std::size_t peers,
                      std::size_t waitingBytes);  // null if it can't open a socket
void SetPatience(ENetPeer& peer, const Limits& limits);

// Call these instead of ENet's own functions. ENet reads the system's date, and would drop all peers if that
// were set, so they first correct its clock.
int ServeEnet(ENetHost& host, ENetEvent& event);  // doesn't wait for events
void FlushEnet(ENetHost& host);

// Resends lost reliable messages sooner than ENet would; call it regularly. ENet doubles the delay before
// each repetition and has no setting for that: after an interruption, reliable messages would stay blocked
// for as long again, although streams already arrive. A silent peer gets only one message at a time, a new
// one or the oldest again, to find out whether it is back.
void RepeatSoon(ENetPeer& peer);

// Stops ENet from dropping streams whenever a response takes slightly longer than usual, as on any busy
// machine. Only for connected peers: while connecting, both ends must use the same settings.
inline void KeepStreams(ENetPeer& peer) {
  peer.packetThrottleDeceleration = 0;
}

ENetPacket* MakeEnetPacket(Delivery delivery, std::span<const std::byte> message);
inline enet_uint8 ChannelOf(Delivery delivery) {
  return delivery == Delivery::Newest ? 1 : 0;
}
inline Delivery DeliveryOf(enet_uint8 channel) {
  return channel == 1 ? Delivery::Newest : Delivery::Reliable;
}
inline std::span<const std::byte> BytesOf(const ENetPacket& packet) {
  return {reinterpret_cast<const std::byte*>(packet.data), packet.dataLength};
}

// Messages that haven't been sent yet. Since version 1.3.18, ENet keeps reliable ones in a separate list.
template <class Peer>
auto UnsentOf(Peer& peer) {
  if constexpr (requires { peer.outgoingSendReliableCommands; }) {
    return std::array{&peer.outgoingCommands, &peer.outgoingSendReliableCommands};
  } else {
    return std::array{&peer.outgoingCommands};
  }
}
inline bool IsAllSent(const ENetPeer& peer) {
  return std::ranges::all_of(UnsentOf(peer), [](const ENetList* list) { return enet_list_empty(list); });
}
inline bool IsUnconfirmed(const ENetPeer& peer) {
  return !enet_list_empty(&peer.sentReliableCommands) || !IsAllSent(peer);
}

// Milliseconds until a lost message has to be repeated, at most `longest`. ENet only does that when called.
inline int UntilRepeat(const ENetPeer& peer, int longest) {
  constexpr int kShortest = 5;
  if (enet_list_empty(&peer.sentReliableCommands)) return longest;
  return std::min(longest, std::max(kShortest, static_cast<int>(peer.nextTimeout - enet_time_get())));
}

// Measures how long a peer has been silent, on the caller's clock.
class HeardWatch {
 public:
  explicit HeardWatch(double now) : heardAt_(now) {}
  double Silence(const ENetPeer& peer, double now) {
    if (std::exchange(seen_, peer.lastReceiveTime) != peer.lastReceiveTime) heardAt_ = now;
    return now - heardAt_;
  }

 private:
  double heardAt_;
  enet_uint32 seen_ = 0;
};
