/*
 * Runs the process's UDP links on one background thread. Each turn of Run connects new links,
 * sends what the game queued, handles ENet's events, checks the links, removes finished ones, and
 * then sleeps until a packet, a Wake or a timeout. The game and the thread share each
 * EnetConnection under its mutex; the peer and the times belong to the thread alone. A lost or
 * refused link ends in two steps: Close records the cause for the game, and IsOver then gives up
 * the peer.
 */
#include "services/rooms/enet_thread.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <time.h>
#include <unistd.h>

namespace {

constexpr std::size_t kOwnLinks = 64;

// Seconds, including the time while the device is suspended, which the game's clock leaves out.
double Now() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

}

std::shared_ptr<EnetThread> EnetThread::Shared() {
  static const auto shared = std::make_shared<EnetThread>();
  return shared;
}

// thread_ is declared last, so Run starts when the other members exist. Without a host, links
// close with NoAnswer.
EnetThread::EnetThread()
    : wake_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)),
      host_(MakeEnetHost(nullptr, kOwnLinks, Limits().waitingBytes)),
      thread_([this] { Run(); }) {}

EnetThread::~EnetThread() {
  {
    const std::lock_guard lock(mutex_);
    ending_ = true;
  }
  Wake();
  thread_.join();
  close(wake_);
}

void EnetThread::Add(std::shared_ptr<Connection> connection) {
  {
    const std::lock_guard lock(mutex_);
    new_.push_back(std::move(connection));
  }
  Wake();
}

void EnetThread::Wake() {
  // Only the first call since WaitForWork cleared the flag writes to the eventfd. Callers must
  // queue their data before calling, or the thread may look too early.
  if (isWoken_.exchange(true)) return;
  const std::uint64_t one = 1;
  [[maybe_unused]] const auto written = write(wake_, &one, sizeof one);
}

void EnetThread::Run() {
  double turnedAt = Now();
  while (TakeNew()) {
    for (const auto& connection : connections_) SendOutgoing(*connection);
    ENetEvent event;
    while (host_ && ServeEnet(*host_, event) > 0) Handle(event);
    // Time since the previous turn. Now() counts suspension, so after 30 s asleep the pause
    // exceeds the default limit of 10 s, and the link is closed as lost.
    const double pause = Now() - std::exchange(turnedAt, Now());
    for (const auto& connection : connections_)
      LookAfter(*connection, pause > connection->limits.untilLinkLost);
    // This has to precede WaitForWork, which dereferences each peer: links without one are Closed
    // by now and get removed here.
    std::erase_if(connections_, [this](const auto& connection) { return IsOver(*connection); });
    WaitForWork();
  }
}

bool EnetThread::TakeNew() {
  std::vector<std::shared_ptr<Connection>> added;
  bool ending = false;
  {
    const std::lock_guard lock(mutex_);
    // Swapping keeps the lock short: Connect may wait for a name lookup, and Add must not wait
    // with it.
    added.swap(new_);
    ending = ending_;
  }
  for (auto& connection : added) {
    const double now = Now();
    connection->heard.emplace(now);
    connection->opensUntil = now + connection->limits.untilLinkLost;
    Connect(*connection);
    connections_.push_back(std::move(connection));
  }
  return !ending || !connections_.empty();
}

void EnetThread::Connect(Connection& connection) {
  ENetAddress address{0, static_cast<enet_uint16>(connection.hostPort)};
  if (host_ && enet_address_set_host(&address, connection.hostName.c_str()) == 0) {
    connection.peer = enet_host_connect(host_.get(), &address, kChannels, 0);
  }
  if (!connection.peer) return Close(connection, Cause::NoAnswer);
  connection.peer->data = &connection;
  SetPatience(*connection.peer, connection.limits);
}

void EnetThread::SendOutgoing(Connection& connection) {
  std::vector<Connection::Outgoing> outgoing;
  {
    const std::lock_guard lock(connection.mutex);
    outgoing.swap(connection.outgoing);
  }
  for (const auto& [delivery, message] : outgoing) {
    ENetPacket* packet = MakeEnetPacket(delivery, message);
    if (enet_peer_send(connection.peer, ChannelOf(delivery), packet) < 0) enet_packet_destroy(packet);
  }
}

void EnetThread::Handle(const ENetEvent& event) {
  const EnetPacket packet(event.type == ENET_EVENT_TYPE_RECEIVE ? event.packet : nullptr);
  auto* connection = static_cast<Connection*>(event.peer->data);
  if (!connection) return;
  if (event.type == ENET_EVENT_TYPE_DISCONNECT) return HandleEnd(*connection, event);
  std::unique_lock lock(connection->mutex);
  if (!connection->clock) return;
  if (event.type == ENET_EVENT_TYPE_CONNECT) {
    KeepStreams(*event.peer);
    connection->state = ClientLink::State::Open;
  } else if (packet && !connection->arrived.Push(DeliveryOf(event.channelID), BytesOf(*packet),
                                                 connection->clock->RealSeconds())) {
    // Close locks the same mutex, which isn't recursive.
    lock.unlock();
    Close(*connection, Cause::NotTaking);
  }
}

void EnetThread::HandleEnd(Connection& connection, const ENetEvent& event) {
  event.peer->data = nullptr;  // another link may use this peer from now on
  connection.peer = nullptr;
  // A new link may receive the disconnection meant for an earlier one on the same peer. Ignore it and connect
  // again.
  if (IsOpening(connection) && Now() < connection.opensUntil) return Connect(connection);
  // ENet reports 0 when a connection times out; other values are the Cause that the service sent.
  // Connecting again doesn't extend opensUntil: with the default of 10 s, an attempt that ends
  // after 3 s is repeated, and one that ends after 11 s closes the link.
  Close(connection, event.data != 0 ? static_cast<Cause>(event.data) : Cause::LinkLost);
}

void EnetThread::LookAfter(Connection& connection, bool slept) {
  if (!connection.peer) return;
  // After a long suspension, the service has already dropped this player: report that immediately.
  if (slept || connection.heard->Silence(*connection.peer, Now()) > connection.limits.untilLinkLost) {
    Close(connection, Cause::LinkLost);
  }
  RepeatSoon(*connection.peer);
  const std::lock_guard lock(connection.mutex);
  connection.roundTrip = std::max(1, static_cast<int>(connection.peer->roundTripTime));
  // A message queued since SendOutgoing ran keeps this false, so Flush waits for the next turn,
  // too.
  connection.isSent = connection.outgoing.empty() && IsAllSent(*connection.peer);
  if (connection.isSent) connection.sent.notify_all();
}

// The service discards messages that arrive together with the disconnection, so the last ones are sent a
// moment earlier.
bool EnetThread::IsOver(Connection& connection) {
  constexpr double kStart = 0.05;  // seconds
  if (IsOpening(connection)) return false;
  {
    const std::lock_guard lock(connection.mutex);
    const bool isOpen = connection.state == ClientLink::State::Open;
    if (isOpen && connection.clock) return false;
    // Set only once: if the game drops the link at 2.00 s with messages unconfirmed, the link
    // stays until they are confirmed or until 2.05 s.
    if (isOpen && !connection.goodbyeAt) connection.goodbyeAt = Now() + kStart;
    if (isOpen && IsUnconfirmed(*connection.peer) && Now() < *connection.goodbyeAt) return false;
  }
  if (connection.peer) {
    // The connection may be destroyed after this, so the peer must not point to it any more.
    connection.peer->data = nullptr;
    enet_peer_disconnect_now(connection.peer, 0);
  }
  return true;
}

void EnetThread::WaitForWork() {
  constexpr auto kGather = std::chrono::milliseconds(2);  // to send the messages of one frame together
  int wait = 50;                                          // ms, if nothing happens
  for (const auto& connection : connections_) wait = UntilRepeat(*connection->peer, wait);
  std::array<pollfd, 2> work{pollfd{host_ ? host_->socket : -1, POLLIN, 0}, pollfd{wake_, POLLIN, 0}};
  if (poll(work.data(), work.size(), wait) <= 0 || work[1].revents == 0) return;
  std::this_thread::sleep_for(kGather);
  std::uint64_t calls = 0;
  [[maybe_unused]] const auto taken = read(wake_, &calls, sizeof calls);
  // Cleared after the read: a Wake in between writes nothing, but its data is already queued and
  // the next turn finds it. In the opposite order, the read could swallow a new signal while the
  // flag stays set, and later calls to Wake would write nothing.
  isWoken_ = false;  // messages sent from now on wake it again
}

bool EnetThread::IsOpening(Connection& connection) {
  const std::lock_guard lock(connection.mutex);
  return connection.state == ClientLink::State::Opening && connection.clock;
}

void EnetThread::Close(Connection& connection, Cause cause) {
  {
    const std::lock_guard lock(connection.mutex);
    if (connection.state == ClientLink::State::Closed) return;
    const bool wasOpening = connection.state == ClientLink::State::Opening;
    connection.cause = wasOpening && cause == Cause::LinkLost ? Cause::NoAnswer : cause;
    connection.state = ClientLink::State::Closed;
  }
  connection.sent.notify_all();
}
