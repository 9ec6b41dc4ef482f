#include <enet/enet.h>

#include <thread>

#include "services/rooms/enet_host.h"
#include "services/rooms/enet_link.h"

namespace {

constexpr std::size_t kMostLinks = 1024, kLinksAtFirst = 64;

// What a client has not taken yet.
std::size_t WaitingBytes(ENetPeer& peer) {
  std::size_t bytes = 0;
  for (ENetList* list : {&peer.sentReliableCommands, &peer.outgoingCommands}) {
    for (ENetListIterator at = enet_list_begin(list); at != enet_list_end(list); at = enet_list_next(at)) {
      const auto& command = *reinterpret_cast<const ENetOutgoingCommand*>(at);
      if (command.packet) bytes += command.fragmentLength;
    }
  }
  return bytes;
}

}

struct EnetRoomServer::State : ServerLinks {
  struct Link {
    ENetPeer* peer;
    HeardWatch heard;
  };

  State(int port, const Clock& clock, TicketCheck check, const Limits& limits)
      : clock(clock), limits(limits), server(clock, std::move(check), *this, limits) {
    const ENetAddress address{ENET_HOST_ANY, static_cast<enet_uint16>(port)};
    host = MakeEnetHost(&address, kMostLinks, limits.waitingBytes);
    if (!host) throw std::runtime_error("The room service can't have UDP port " + std::to_string(port) + ".");
    host->duplicatePeers = limits.linksPerAddress;
    host->peerCount = kLinksAtFirst;
  }

  void Send(std::span<const LinkId> to, Delivery delivery, std::span<const std::byte> message) override;
  void Close(LinkId link, Cause cause) override;

  static LinkId IdOf(const ENetPeer& peer) {
    return static_cast<LinkId>(reinterpret_cast<std::uintptr_t>(peer.data));
  }
  static void SetId(ENetPeer& peer, LinkId id) { peer.data = reinterpret_cast<void*>(std::uintptr_t{id}); }
  void Handle(const ENetEvent& event);
  void Lose(ENetPeer& peer);
  void LookAfterLinks();
  void MakeRoom();
  void WaitForWork(double longest);

  const Clock& clock;
  const Limits limits;
  EnetHost host;
  std::unordered_map<LinkId, Link> links;
  LinkId lastLink = 0;  // 0: a peer that the service no longer knows
  double lookedAt = 0;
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
    ENetEvent event;
    while (enet_host_service(state.host.get(), &event, 0) > 0) state.Handle(event);
    state.LookAfterLinks();
    state.server.Tick();
    left = until - state.clock.RealSeconds();
  } while (left > 0);
  enet_host_flush(state.host.get());
}

// What several players send at about the same time goes on together, in fewer datagrams.
void EnetRoomServer::State::WaitForWork(double longest) {
  constexpr double kIdle = 0.05, kGather = 0.004;                                  // seconds
  int wait = static_cast<int>(std::ceil(std::clamp(longest, 0.0, kIdle) * 1000));  // ms; 0 would spin
  for (const auto& [id, link] : links) wait = UntilRepeat(*link.peer, wait);
  enet_uint32 condition = ENET_SOCKET_WAIT_RECEIVE;
  enet_socket_wait(host->socket, &condition, static_cast<enet_uint32>(wait));
  if (condition != ENET_SOCKET_WAIT_NONE && longest > kGather) {
    std::this_thread::sleep_for(std::chrono::duration<double>(kGather));
  }
}

void EnetRoomServer::State::Send(std::span<const LinkId> to, Delivery delivery,
                                 std::span<const std::byte> message) {
  ENetPacket* packet = MakeEnetPacket(delivery, message);
  for (const LinkId id : to) {
    if (const auto link = links.find(id); link != links.end()) {
      enet_peer_send(link->second.peer, ChannelOf(delivery), packet);
    }
  }
  if (packet->referenceCount == 0) enet_packet_destroy(packet);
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
      SetId(*event.peer, ++lastLink);
      links.insert({lastLink, {event.peer, HeardWatch(clock.RealSeconds())}});
      server.Opened(lastLink);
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

// ENet looks at every place for a link in each turn, so there are never many more than are taken.
void EnetRoomServer::State::MakeRoom() {
  const auto taken = std::count_if(host->peers, host->peers + host->peerCount, [](const ENetPeer& peer) {
    return peer.state != ENET_PEER_STATE_DISCONNECTED;
  });
  if (2 * static_cast<std::size_t>(taken) > host->peerCount) {
    host->peerCount = std::min(2 * host->peerCount, kMostLinks);
  }
}

void EnetRoomServer::State::LookAfterLinks() {
  const double now = clock.RealSeconds();
  if (now - lookedAt < limits.untilLinkLost / 20) return;
  lookedAt = now;
  MakeRoom();
  std::vector<ENetPeer*> silent;
  std::vector<LinkId> full;
  for (auto& [id, link] : links) {
    if (link.heard.Silence(*link.peer, now) > limits.untilLinkLost) {
      silent.push_back(link.peer);
    } else if (WaitingBytes(*link.peer) > limits.waitingBytes) {
      full.push_back(id);
    }
  }
  for (ENetPeer* peer : silent) {
    Lose(*peer);
    enet_peer_reset(peer);
  }
  for (const LinkId id : full) {
    Close(id, Cause::NotTaking);
    server.Closed(id);
  }
}
