#include "services/rooms/enet_link.h"

#include <poll.h>
#include <sys/eventfd.h>
#include <time.h>
#include <unistd.h>

#include <condition_variable>
#include <thread>

#include "services/rooms/enet_host.h"
#include "services/rooms/message_queue.h"

namespace {

// Seconds that go on while the device sleeps, unlike those of the game's clock.
double SecondsWithSleep() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

// The thread owns the ENet host and only moves bytes; all else goes through the mutex.
class EnetLink : public ClientLink {
 public:
  EnetLink(std::string host, int port, const Clock& clock, const Limits& limits)
      : hostName_(std::move(host)),
        port_(port),
        clock_(clock),
        limits_(limits),
        arrived_(limits.waitingBytes) {
    thread_ = std::thread([this] { Run(); });
  }
  ~EnetLink() override {
    {
      const std::lock_guard lock(mutex_);
      ending_ = true;
    }
    Wake();
    thread_.join();
    close(wake_);
  }

  State GetState() const override {
    const std::lock_guard lock(mutex_);
    return state_;
  }
  Cause ClosedFor() const override {
    const std::lock_guard lock(mutex_);
    return cause_;
  }
  void Send(Delivery delivery, std::span<const std::byte> message) override {
    {
      const std::lock_guard lock(mutex_);
      if (state_ != State::Open) return;
      outgoing_.push_back({delivery, {message.begin(), message.end()}});
      isSent_ = false;
      if (outgoing_.size() > 1) return;  // the thread has been told
    }
    Wake();
  }
  void Flush(double seconds) override {
    std::unique_lock lock(mutex_);
    sent_.wait_for(lock, std::chrono::duration<double>(seconds),
                   [this] { return isSent_ || state_ != State::Open; });
  }
  int RoundTrip() const override { return std::max(1, roundTrip_.load()); }
  std::optional<Arrived> Next() override {
    const std::lock_guard lock(mutex_);
    return arrived_.Pop();
  }

 private:
  struct Outgoing {
    Delivery delivery = Delivery::Reliable;
    std::vector<std::byte> message;
  };

  void Wake() {
    const std::uint64_t one = 1;
    [[maybe_unused]] const auto written = write(wake_, &one, sizeof one);
  }

  // --- On the thread ---

  void Run();
  ENetPeer* Connect(ENetHost& host) const;
  void WaitForWork(const ENetHost& host, const ENetPeer& peer) const;
  bool SendOutgoing(ENetPeer& peer);  // false when the link is to end
  void Handle(const ENetEvent& event);
  void Close(Cause cause);
  void SayGoodbye(ENetHost& host, ENetPeer& peer);
  static bool IsUnconfirmed(const ENetPeer& peer) {
    return !enet_list_empty(&peer.sentReliableCommands) || !enet_list_empty(&peer.outgoingCommands);
  }

  const std::string hostName_;
  const int port_;
  const Clock& clock_;
  const Limits limits_;
  const int wake_ = eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC);
  std::atomic<int> roundTrip_ = 1;

  mutable std::mutex mutex_;
  std::condition_variable sent_;
  State state_ = State::Opening;
  Cause cause_ = Cause::NoAnswer;
  MessageQueue arrived_;
  std::vector<Outgoing> outgoing_;
  bool isSent_ = true;
  bool ending_ = false;
  std::thread thread_;
};

void EnetLink::Run() {
  const EnetHost host = MakeEnetHost(nullptr, 1, limits_.waitingBytes);
  ENetPeer* peer = host ? Connect(*host) : nullptr;
  if (!peer) return Close(Cause::NoAnswer);

  HeardWatch heard(clock_.RealSeconds());
  double turnedAt = SecondsWithSleep();
  while (SendOutgoing(*peer)) {
    ENetEvent event;
    while (enet_host_service(host.get(), &event, 0) > 0) Handle(event);
    roundTrip_ = static_cast<int>(peer->roundTripTime);
    {
      const std::lock_guard lock(mutex_);
      if (state_ == State::Closed) break;
      isSent_ = outgoing_.empty() && enet_list_empty(&peer->outgoingCommands);
    }
    sent_.notify_all();
    // After a long sleep the others have given this player up: better to say so at once.
    const bool slept =
        SecondsWithSleep() - std::exchange(turnedAt, SecondsWithSleep()) > limits_.untilLinkLost;
    if (slept || heard.Silence(*peer, clock_.RealSeconds()) > limits_.untilLinkLost) {
      Close(Cause::LinkLost);
      break;
    }
    WaitForWork(*host, *peer);
  }
  SayGoodbye(*host, *peer);
}

// The other end forgets what arrives along with the goodbye, so the last messages get a moment's start.
void EnetLink::SayGoodbye(ENetHost& host, ENetPeer& peer) {
  constexpr double kStart = 0.05;  // seconds
  const double until = SecondsWithSleep() + kStart;
  ENetEvent event;
  while (peer.state == ENET_PEER_STATE_CONNECTED && IsUnconfirmed(peer) && SecondsWithSleep() < until) {
    if (enet_host_service(&host, &event, 1) > 0) Handle(event);
  }
  enet_peer_disconnect_now(&peer, 0);
}

ENetPeer* EnetLink::Connect(ENetHost& host) const {
  ENetAddress address{0, static_cast<enet_uint16>(port_)};
  if (enet_address_set_host(&address, hostName_.c_str()) != 0) return nullptr;
  ENetPeer* peer = enet_host_connect(&host, &address, kChannels, 0);
  if (peer) SetPatience(*peer, limits_);
  return peer;
}

void EnetLink::WaitForWork(const ENetHost& host, const ENetPeer& peer) const {
  constexpr int kUntilRepeat = 5, kIdle = 50;  // ms; ENet repeats what was lost only when it is called
  std::array<pollfd, 2> work{pollfd{host.socket, POLLIN, 0}, pollfd{wake_, POLLIN, 0}};
  poll(work.data(), work.size(), IsUnconfirmed(peer) ? kUntilRepeat : kIdle);
  std::uint64_t calls = 0;
  [[maybe_unused]] const auto taken = read(wake_, &calls, sizeof calls);
}

bool EnetLink::SendOutgoing(ENetPeer& peer) {
  std::vector<Outgoing> outgoing;
  bool ending = false;
  {
    const std::lock_guard lock(mutex_);
    outgoing.swap(outgoing_);
    ending = ending_;
  }
  for (const Outgoing& one : outgoing) {
    ENetPacket* packet = MakeEnetPacket(one.delivery, one.message);
    if (enet_peer_send(&peer, ChannelOf(one.delivery), packet) < 0) enet_packet_destroy(packet);
  }
  return !ending;
}

void EnetLink::Handle(const ENetEvent& event) {
  if (event.type == ENET_EVENT_TYPE_RECEIVE) {
    const EnetPacket packet(event.packet);
    std::unique_lock lock(mutex_);
    if (arrived_.Push(DeliveryOf(event.channelID), BytesOf(*packet), clock_.RealSeconds())) return;
    lock.unlock();
    Close(Cause::NotTaking);
  } else if (event.type == ENET_EVENT_TYPE_CONNECT) {
    const std::lock_guard lock(mutex_);
    if (state_ == State::Opening) state_ = State::Open;
  } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
    Close(event.data != 0 ? static_cast<Cause>(event.data) : Cause::LinkLost);
  }
}

void EnetLink::Close(Cause cause) {
  {
    const std::lock_guard lock(mutex_);
    if (state_ == State::Closed) return;
    cause_ = state_ == State::Opening && cause == Cause::LinkLost ? Cause::NoAnswer : cause;
    state_ = State::Closed;
  }
  sent_.notify_all();
}

}

std::unique_ptr<ClientLink> OpenEnetLink(const std::string& host, int port, const Clock& clock,
                                         const Limits& limits) {
  return std::make_unique<EnetLink>(host, port, clock, limits);
}
