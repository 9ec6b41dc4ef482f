// The background thread that keeps this process's UDP links alive, even while the game is busy. It owns the
// ENet host, and only transfers bytes.
#pragma once

#include <condition_variable>
#include <thread>

#include "services/rooms/enet_host.h"
#include "services/rooms/message_queue.h"

// One link, shared by the game and the thread.
struct EnetConnection {
  using State = ClientLink::State;
  struct Outgoing {
    Delivery delivery = Delivery::Reliable;
    std::vector<std::byte> message;
  };
  EnetConnection(std::string hostName, int hostPort, const Clock& clock, const Limits& limits)
      : hostName(std::move(hostName)),
        hostPort(hostPort),
        limits(limits),
        clock(&clock),
        arrived(limits.waitingBytes) {}

  const std::string hostName;
  const int hostPort;
  const Limits limits;

  std::mutex mutex;  // guards the members below, up to roundTrip
  std::condition_variable sent;
  const Clock* clock;  // null once the game has dropped the link
  State state = State::Opening;
  Cause cause = Cause::NoAnswer;
  MessageQueue arrived;
  std::vector<Outgoing> outgoing;
  bool isSent = true;
  int roundTrip = 1;

  // Used only by the thread.
  ENetPeer* peer = nullptr;  // null once disconnected
  double opensUntil = 0;
  std::optional<HeardWatch> heard;
  std::optional<double> goodbyeAt;
};

class EnetThread {
 public:
  static std::shared_ptr<EnetThread> Shared();  // one per process, kept alive by its links
  EnetThread();
  ~EnetThread();  // waits until all links have been closed properly

  void Add(std::shared_ptr<EnetConnection> connection);
  void Wake();

 private:
  using Connection = EnetConnection;

  // These run on the thread.
  void Run();
  bool TakeNew();  // false if the thread should end
  void Connect(Connection& connection);
  void SendOutgoing(Connection& connection);
  void Handle(const ENetEvent& event);
  void HandleEnd(Connection& connection, const ENetEvent& event);
  void LookAfter(Connection& connection, bool slept);
  bool IsOver(Connection& connection);
  void WaitForWork();
  static bool IsOpening(Connection& connection);
  static void Close(Connection& connection, Cause cause);

  const int wake_;
  std::atomic<bool> isWoken_ = false;
  std::mutex mutex_;
  std::vector<std::shared_ptr<Connection>> new_;
  bool ending_ = false;

  EnetHost host_;
  std::vector<std::shared_ptr<Connection>> connections_;
  std::thread thread_;
};
