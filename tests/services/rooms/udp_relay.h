// Simulates a bad connection between players and the service. It loses some datagrams and delays the others
// by different times, so that they can overtake each other.
#pragma once

#include <arpa/inet.h>
#include <fcntl.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/base/clock.h"
#include "engine/base/random.h"

// Players send to the front socket. Each of them gets a back socket of their own, from which their
// datagrams go on to the service, so the service sees a different port for each player and its
// replies find the right one. Datagrams move only while Run is called.
class UdpRelay {
 public:
  UdpRelay(int servicePort, const Clock& clock, std::uint64_t seed) : clock_(clock), random_(seed) {
    service_ = Local(servicePort);
    front_ = Open();
  }
  ~UdpRelay() {
    close(front_);
    for (const Way& way : ways_) close(way.back);
  }
  // A copy would close the same sockets a second time.
  UdpRelay(const UdpRelay&) = delete;

  float lost = 0, longestDelay = 0;  // lost: a share; longestDelay: in seconds
  bool cut = false;                  // nothing passes any more

  int Port() const {
    // The front socket is bound to port 0, which lets the system choose a free port, so the real
    // one has to be asked for.
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(front_, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
  }
  void Run() {
    sockaddr_in from{};
    while (auto datagram = Receive(front_, from)) Delay(WayOf(from).back, service_, std::move(*datagram));
    for (const Way& way : ways_) {
      while (auto datagram = Receive(way.back, from)) Delay(front_, way.player, std::move(*datagram));
    }
    // The time is read after receiving, so a datagram without delay leaves in the same run.
    const double now = clock_.RealSeconds();
    while (!waiting_.empty() && waiting_.begin()->first <= now) {
      // This refers into the map, so the entry may be erased only after sending.
      const Datagram& due = waiting_.begin()->second;
      sendto(due.socket, due.bytes.data(), due.bytes.size(), 0, reinterpret_cast<const sockaddr*>(&due.to),
             sizeof due.to);
      waiting_.erase(waiting_.begin());
    }
  }

 private:
  struct Way {
    sockaddr_in player;
    int back;  // the socket that represents the player to the service
  };
  struct Datagram {
    int socket;
    sockaddr_in to;
    std::string bytes;
  };

  static sockaddr_in Local(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    return address;
  }
  static int Open() {
    // The sockets mustn't block: Run reads each one until nothing is left, and would otherwise
    // hang there.
    const int opened = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    const sockaddr_in any = Local(0);
    bind(opened, reinterpret_cast<const sockaddr*>(&any), sizeof any);
    return opened;
  }
  static std::optional<std::string> Receive(int socket, sockaddr_in& from) {
    // A datagram longer than 2048 bytes would be cut off at that length.
    std::string bytes(2048, '\0');
    socklen_t size = sizeof from;
    const auto length =
        recvfrom(socket, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&from), &size);
    // Only a negative length means that there was nothing to read. A datagram of length 0 is valid
    // and is passed on as an empty string.
    if (length < 0) return {};
    bytes.resize(static_cast<std::size_t>(length));
    return bytes;
  }
  const Way& WayOf(const sockaddr_in& player) {
    for (const Way& way : ways_) {
      // The port alone identifies a player, which is enough while all of them send from the same
      // local address.
      if (way.player.sin_port == player.sin_port) return way;
    }
    return ways_.emplace_back(Way{player, Open()});
  }
  void Delay(int socket, const sockaddr_in& to, std::string bytes) {
    // Datagrams are dropped before they are queued, so those already waiting still go out after a
    // cut.
    if (cut || random_.Share() < lost) return;
    // Each datagram gets its own delay. With a longest delay of 0.2, one received at 10.0 may be
    // due at 10.15, and the next, received at 10.05, already at 10.07.
    waiting_.emplace(clock_.RealSeconds() + random_.Between(0.0f, longestDelay),
                     Datagram{socket, to, std::move(bytes)});
  }

  const Clock& clock_;
  Random random_;
  sockaddr_in service_{};
  int front_ = -1;
  // A deque, because adding at its end leaves references to earlier entries valid, and WayOf hands
  // out such references.
  std::deque<Way> ways_;
  // Sorted by the time when a datagram is due. Equal times are allowed and keep the order of
  // arrival.
  std::multimap<double, Datagram> waiting_;
};
