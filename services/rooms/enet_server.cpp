#include <enet/enet.h>
#include <sys/socket.h>

#include <thread>

#include "engine/base/text.h"
#include "services/rooms/enet_host.h"
#include "services/rooms/enet_link.h"

namespace {

constexpr std::size_t kMostLinks = 2048, kLinksAtFirst = 256;  // half are kept free for new clients
constexpr std::size_t kLinksKeptFree = kMostLinks / 4;
constexpr double kTimeToSayWho = 1;        // seconds that clients have to sign in when connections run short
constexpr std::size_t kBookkeeping = 200;  // bytes of overhead per message in flight

bool IsOpening(const ENetPeer& peer) {
  return peer.state >= ENET_PEER_STATE_ACKNOWLEDGING_CONNECT && peer.state <= ENET_PEER_STATE_CONNECTED;
}

// After the first message, the service waits this many seconds for more, to handle them together. The time is
// shorter if the system's receive buffer is small.
double GatherTime(const ENetHost& host) {
  constexpr int kRoomy = 1024 * 1024;  // bytes
  int buffer = 0;
  socklen_t size = sizeof buffer;
  getsockopt(host.socket, SOL_SOCKET, SO_RCVBUF, &buffer, &size);
  return buffer < kRoomy ? 0.001 : 0.004;
}

// Bytes that a client hasn't confirmed yet.
std::size_t WaitingBytes(ENetPeer& peer) {
  std::size_t bytes = 0;
  const auto count = [&bytes](ENetList* list) {
    for (ENetListIterator at = enet_list_begin(list); at != enet_list_end(list); at = enet_list_next(at)) {
      const auto& command = *reinterpret_cast<const ENetOutgoingCommand*>(at);
      if (command.packet) bytes += command.fragmentLength + kBookkeeping;
    }
  };
  count(&peer.sentReliableCommands);
  std::ranges::for_each(UnsentOf(peer), count);
  return bytes;
}

}

struct EnetRoomServer::State : ServerLinks {
  struct Link {
    ENetPeer* peer;
    HeardWatch heard;
    std::size_t waiting = 0;  // upper limit, in bytes: includes what was confirmed since the last count
    bool isFull = false;      // has missed a message, and will be closed
  };
  struct Place {  // when the current connection of an ENet peer was first seen
    enet_uint32 connection = 0;
    double since = 0;
  };

  State(int port, const Clock& clock, TicketCheck check, const Limits& limits)
      : clock(clock), limits(limits), server(clock, std::move(check), *this, limits) {
    const ENetAddress address{ENET_HOST_ANY, static_cast<enet_uint16>(port)};
    host = MakeEnetHost(&address, kMostLinks, limits.unreadBytes);
    if (!host) throw std::runtime_error("The room service can't use UDP port " + std::to_string(port) + ".");
    host->duplicatePeers = limits.linksPerAddress;
    host->peerCount = kLinksAtFirst;
    gather = GatherTime(*host);
  }

  void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) override;
  void Close(LinkId link, Cause cause) override;

  static LinkId IdOf(const ENetPeer& peer) {
    return static_cast<LinkId>(reinterpret_cast<std::uintptr_t>(peer.data));
  }
  static void SetId(ENetPeer& peer, LinkId id) { peer.data = reinterpret_cast<void*>(std::uintptr_t{id}); }
  void Handle(const ENetEvent& event);
  bool Takes(Link& link, std::size_t bytes) const;
  void Lose(ENetPeer& peer);
  void LookAfterLinks();
  void KeepPeersFree();
  void DropIdle(std::size_t count);
  void WaitForWork(double longest);

  const Clock& clock;
  const Limits limits;
  EnetHost host;
  std::unordered_map<LinkId, Link> links;
  std::size_t mayWait = limits.waitingBytes;  // bytes per link; less if all links together hold too much
  std::vector<Place> places = std::vector<Place>(kMostLinks);
  LinkId lastLink = 0;  // ids start at 1; 0 marks peers that the service no longer knows
  double lookedAt = 0, gather = 0;
  RoomServer server;
};

EnetRoomServer::EnetRoomServer(int port, const Clock& clock, TicketCheck check, const Limits& limits)
    : state_(std::make_unique<State>(port, clock, std::move(check), limits)) {}

EnetRoomServer::~EnetRoomServer() {
  constexpr int kPatience = 500;  // ms, for clients that don't confirm
  for (const auto& [id, link] : state_->links) {
    enet_peer_disconnect(link.peer, static_cast<enet_uint32>(Cause::ServiceEnded));
  }
  std::size_t left = state_->links.size();
  ENetEvent event;
  while (left > 0 && enet_host_service(state_->host.get(), &event, kPatience) > 0) {
    if (event.type == ENET_EVENT_TYPE_RECEIVE) enet_packet_destroy(event.packet);
    if (event.type == ENET_EVENT_TYPE_DISCONNECT) --left;
  }
}

void EnetRoomServer::Tell(StayWatch watch) {
  state_->server.Tell(std::move(watch));
}

void EnetRoomServer::SetAccess(RoomAccess access) {
  state_->server.SetAccess(std::move(access));
}

int EnetRoomServer::Port() const {
  ENetAddress address;
  return enet_socket_get_address(state_->host->socket, &address) == 0 ? address.port : 0;
}

void EnetRoomServer::Run(double seconds) {
  State& state = *state_;
  const double until = state.clock.RealSeconds() + seconds;
  double left = seconds;
  do {
    state.WaitForWork(left);
    state.KeepPeersFree();
    ENetEvent event;
    while (ServeEnet(*state.host, event) > 0) state.Handle(event);
    state.LookAfterLinks();
    state.server.Tick();
    left = until - state.clock.RealSeconds();
  } while (left > 0);
  FlushEnet(*state.host);
}

// Waits for messages. After the first, waits a moment longer, so that messages from several players are
// forwarded together, in fewer datagrams.
void EnetRoomServer::State::WaitForWork(double longest) {
  constexpr double kIdle = 0.05;                                                   // seconds
  int wait = static_cast<int>(std::ceil(std::clamp(longest, 0.0, kIdle) * 1000));  // ms; 0 would spin
  for (const auto& [id, link] : links) wait = UntilRepeat(*link.peer, wait);
  enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
  enet_socket_wait(host->socket, &condition, static_cast<enet_uint32>(wait));
  if (condition != ENET_SOCKET_WAIT_NONE && longest > gather) {
    std::this_thread::sleep_for(std::chrono::duration<double>(gather));
  }
}

void EnetRoomServer::State::Send(std::span<const LinkId> to, Delivery delivery,
                                 std::span<const std::byte> message) {
  ENetPacket* packet = MakeEnetPacket(delivery, message);
  for (const LinkId id : to) {
    const auto link = links.find(id);
    if (link == links.end()) continue;
    if (Takes(link->second, message.size() + kBookkeeping))
      enet_peer_send(link->second.peer, ChannelOf(delivery), packet);
  }
  if (packet->referenceCount == 0) enet_packet_destroy(packet);
}

// A full link gets no more messages: after a gap, the players' games would differ. LookAfterLinks closes it.
bool EnetRoomServer::State::Takes(Link& link, std::size_t bytes) const {
  if (link.isFull) return false;
  link.waiting += bytes;
  if (link.waiting > mayWait) link.waiting = WaitingBytes(*link.peer) + bytes;
  link.isFull = link.waiting > mayWait;
  return !link.isFull;
}

void EnetRoomServer::State::Close(LinkId id, Cause cause) {
  const auto link = links.find(id);
  if (link == links.end()) return;
  SetId(*link->second.peer, 0);
  enet_peer_disconnect(link->second.peer, static_cast<enet_uint32>(cause));
  links.erase(link);
}

void EnetRoomServer::State::Handle(const ENetEvent& event) {
  switch (event.type) {
    case ENET_EVENT_TYPE_CONNECT:
      SetPatience(*event.peer, limits);
      KeepStreams(*event.peer);
      SetId(*event.peer, ++lastLink);
      links.insert({lastLink, {event.peer, HeardWatch(clock.RealSeconds())}});
      server.Opened(lastLink, ToText(event.peer->address.host));
      break;
    case ENET_EVENT_TYPE_RECEIVE: {
      const EnetPacket packet(event.packet);
      if (const LinkId id = IdOf(*event.peer)) server.Received(id, BytesOf(*packet));
      break;
    }
    case ENET_EVENT_TYPE_DISCONNECT:
      Lose(*event.peer);
      break;
    case ENET_EVENT_TYPE_NONE:
      break;
  }
}

void EnetRoomServer::State::Lose(ENetPeer& peer) {
  const LinkId id = IdOf(peer);
  SetId(peer, 0);
  if (links.erase(id) > 0) server.Closed(id);
}

// ENet checks every peer slot in each turn, so there are never many more slots than connections.
void EnetRoomServer::State::KeepPeersFree() {
  std::size_t taken = 0;
  const double now = clock.RealSeconds();
  for (std::size_t i = 0; i < host->peerCount; ++i) {
    const ENetPeer& peer = host->peers[i];
    if (peer.state == ENET_PEER_STATE_DISCONNECTED) continue;
    ++taken;
    if (places[i].connection != peer.connectID) places[i] = {peer.connectID, now};
  }
  if (2 * taken > host->peerCount) host->peerCount = std::min(2 * host->peerCount, kMostLinks);
  if (const std::size_t left = host->peerCount - taken;
      left < kLinksKeptFree && host->peerCount == kMostLinks)
    DropIdle(kLinksKeptFree - left);
}

// Sender addresses can be forged, so unidentified clients are dropped first, oldest first. After them, the
// clients that have been idle longest in the lobby or in an inactive room.
void EnetRoomServer::State::DropIdle(std::size_t count) {
  std::vector<std::tuple<bool, double, ENetPeer*>> idle;  // signed in, idle since
  const double latest = clock.RealSeconds() - kTimeToSayWho;
  for (std::size_t i = 0; i < host->peerCount; ++i) {
    ENetPeer& peer = host->peers[i];
    const LinkId id = IdOf(peer);
    const bool isKnown = server.Knows(id);
    const std::optional<double> since = isKnown ? server.WaitsSince(id) : places[i].since;
    if (IsOpening(peer) && since && *since < latest) idle.emplace_back(isKnown, *since, &peer);
  }
  std::sort(idle.begin(), idle.end());
  idle.resize(std::min(count, idle.size()));
  for (const auto& [isKnown, since, peer] : idle) {
    Lose(*peer);
    if (isKnown) {
      enet_peer_disconnect_now(peer, static_cast<enet_uint32>(Cause::Crowded));
    } else {
      enet_peer_reset(peer);
    }
  }
}

void EnetRoomServer::State::LookAfterLinks() {
  const double now = clock.RealSeconds();
  if (now - lookedAt < limits.untilLinkLost / 40) return;  // often enough for clients that come back
  lookedAt = now;
  std::size_t waiting = 0;
  std::vector<ENetPeer*> silent;
  std::vector<LinkId> full;
  for (auto& [id, link] : links) {
    RepeatSoon(*link.peer);
    if (link.heard.Silence(*link.peer, now) > limits.untilLinkLost) {
      silent.push_back(link.peer);
    } else if (link.isFull) {
      full.push_back(id);
    }
    waiting += link.waiting = WaitingBytes(*link.peer);
  }
  mayWait = waiting > limits.allWaitingBytes ? limits.allWaitingBytes / kMostLinks : limits.waitingBytes;
  for (ENetPeer* peer : silent) {
    Lose(*peer);
    enet_peer_reset(peer);
  }
  for (const LinkId id : full) {
    Close(id, Cause::NotTaking);
    server.Closed(id);
  }
}
