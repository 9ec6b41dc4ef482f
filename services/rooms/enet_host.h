// What both ends of the UDP transport share. Included by the two files that speak ENet.
#pragma once

#include <enet/enet.h>

#include "services/rooms/link.h"

// Streams have a channel of their own, so that they never wait for lost reliable messages.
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
                      std::size_t waitingBytes);  // none: no socket
void SetPatience(ENetPeer& peer, const Limits& limits);

// Called now and then, or in each turn. ENet waits twice as long before each repetition, and has no setting
// for that: after a line's break nothing reliable would pass for as long again, though streams already do.
// Whoever confirms nothing is only asked whether he is back, by a new message or the oldest again.
void RepeatSoon(ENetPeer& peer);

// ENet would leave out streams whenever an answer takes a little longer, as on any busy machine. For a peer
// that has just been connected: before, both ends must name the same figures.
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

// What hasn't been sent yet. Since 1.3.18 ENet keeps apart what must be confirmed.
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

// ENet repeats what was lost only when it is called: in so many ms, or after the longest wait.
inline int UntilRepeat(const ENetPeer& peer, int longest) {
  constexpr int kShortest = 5;
  if (enet_list_empty(&peer.sentReliableCommands)) return longest;
  return std::min(longest, std::max(kShortest, static_cast<int>(peer.nextTimeout - enet_time_get())));
}

// When something was last heard of a peer. ENet's own times follow the system's date, which players may
// change.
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
