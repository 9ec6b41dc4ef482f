// Compares the room service with simply copying the same bytes.
#include <arpa/inet.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdio>
#include <thread>

#include "bench/avatar_values.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "engine/base/text.h"
#include "services/rooms/enet_link.h"
#include "services/rooms/session.h"

namespace {

// Together they give the state machine 4000 players. The part over UDP plays a single room of
// kSeats.
constexpr int kSeats = 8, kRooms = 500;

// All players need different names: an account has one link, and a room refuses a second player with the same
// name.
wire::Hello HelloOf(const std::string& player) {
  wire::Hello hello;
  hello.application = "bench", hello.version = "1", hello.region = Region::eu, hello.username = player;
  return hello;
}
// Both room servers below get this as their ticket check, so the players can enter without real
// tickets.
bool TakeAnyTicket(std::string_view, std::string_view, std::string_view) {
  return true;
}

// --- the state machine on one core ---

// Represents each link as a queue.
struct QueueLinks : ServerLinks {
  // Link ids index the queues directly, so count has to be greater than the largest id. Ids from 1
  // to kPlayers therefore need kPlayers + 1 queues, and queue 0 stays empty.
  explicit QueueLinks(std::size_t count) : queues(count) {}
  // Appends the bytes to the queue of each receiver, without marking where a message ends. The
  // server and the baseline both deliver through this method, so its cost is in both measurements.
  void Send(std::span<const LinkId> to, Delivery, std::span<const std::byte> message) override {
    for (const LinkId link : to) queues[link].insert(queues[link].end(), message.begin(), message.end());
  }
  void Close(LinkId, Cause) override {}
  void Empty() {
    for (auto& queue : queues) queue.clear();
  }
  std::vector<wire::Bytes> queues;
};

// First brings all players into their rooms, then alternates two timed loops over the same
// messages: one passes them to the server, the other appends them straight to the queues of the
// seven others in the room.
void MeasureStateMachine() {
  constexpr int kPlayers = kRooms * kSeats;
  const int kPasses = Times(200);
  const Clock clock;
  QueueLinks links(kPlayers + 1);
  Limits limits;
  // The loops send without pausing, so the limits per second are set far above what they can
  // reach.
  limits.messagesPerSecond = limits.bytesPerSecond = 1e12;
  limits.listBytesPerAddress = 0;  // unlimited, because all players have the same address
  RoomServer server(clock, TakeAnyTicket, links, limits);

  const wire::Bytes values = wire::Pack(AvatarValues());
  std::vector<wire::Bytes> streams(kPlayers + 1);
  for (int i = 0; i < kPlayers; ++i) {
    // Ids start at 1, which the calculation of a room's first link below relies on.
    const auto link = static_cast<LinkId>(i + 1);
    // Eight consecutive players share a room: 0 to 7 are in room "0", and 3999 is in room "499".
    const std::string room = ToText(i / kSeats), player = ToText(i);
    // Each seat has its own block of view ids. If kViewsPerPlayer were 100, seat 0 would use view
    // 101 and seat 7 view 801.
    const int view = (i % kSeats + 1) * Limits::kViewsPerPlayer + 1;
    server.Opened(link);
    server.Received(link, wire::Write(HelloOf(player)));
    // Seat 0 comes first in each group of eight, so the room is created before the other seven ask
    // to join it.
    server.Received(link, i % kSeats == 0 ? wire::Write(wire::CreateRoom{room, {kSeats, {}, {}}, player, {}})
                                          : wire::Write(wire::JoinRoom{room, player, {}}));
    const wire::Bytes none = wire::Pack(Values{});
    server.Received(link, wire::Write(wire::MakeObject{view, false, "Avatar", Vec3(0), kNoTurn, {none}}));
    // Written before the timing starts, so that packing the values isn't measured. The view is the
    // one of the object made just above.
    streams[link] = wire::Write(wire::Stream{view, {values}});
  }

  wire::Bytes arrived;  // in the processor's cache, as if it had just been received
  double relayed = 0, appended = 0;
  for (int pass = 0; pass < kPasses; ++pass) {
    links.Empty();
    relayed += SecondsOf([&] {
      // The assignment copies the message and passes on the copy. The baseline does the same, so
      // the copying weighs on both sides.
      for (LinkId link = 1; link <= kPlayers; ++link) server.Received(link, arrived = streams[link]);
    });
    // Without this, the second loop would append to queues that the first has already filled.
    links.Empty();
    appended += SecondsOf([&] {
      std::array<LinkId, kSeats - 1> others;
      for (LinkId link = 1; link <= kPlayers; ++link) {
        // Rounds down to the first link of the room: for link 13, 12 / 8 * 8 + 1 gives 9, so its
        // room has links 9 to 16.
        const LinkId first = (link - 1) / kSeats * kSeats + 1;
        std::size_t count = 0;
        // Skipping the sender leaves exactly kSeats - 1 ids, which fills the array.
        for (LinkId other = first; other < first + kSeats; ++other) {
          if (other != link) others[count++] = other;
        }
        links.Send(others, Delivery::Newest, arrived = streams[link]);
      }
    });
  }
  std::printf("%.2f million avatar messages of %zu bytes are checked and relayed per second\n",
              kPasses * kPlayers / relayed / 1e6, streams[1].size());
  Compare("checking and relaying messages, relative to appending them", relayed / appended, 0, 2);
}

// --- one room over UDP on this machine ---

constexpr double kTurn = 0.05;  // 20 messages per second
// With kTurn, one play lasts two seconds.
constexpr int kTurns = 40;
const int kRounds = Times(5);

// User and system time of the whole process, so it includes the service's thread and the work of
// the kernel on its calls.
double ProcessorSeconds() {
  rusage usage{};
  getrusage(RUSAGE_SELF, &usage);
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) * 1e-6;
  };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

// Returns the processor time of all turns. Each starts at its scheduled time.
double Play(const std::function<void()>& turn) {
  const double before = ProcessorSeconds();
  // The deadline advances from the previous deadline and not from the time of waking, so a late
  // turn doesn't delay all that follow.
  auto next = std::chrono::steady_clock::now();
  for (int i = 0; i < kTurns; ++i) {
    std::this_thread::sleep_until(
        next += std::chrono::duration_cast<std::chrono::nanoseconds>(std::chrono::duration<double>(kTurn)));
    turn();
  }
  return ProcessorSeconds() - before;
}

struct Listener : RoomSession::Listener {
  void Streamed(int, const Values&) override { ++streamed; }
  int streamed = 0;
};

// Runs the server on a thread of its own and brings the players in one by one. Only the turns
// after that are measured: in each, every player receives, sends its values and keeps its link
// alive.
double PlayOverEnet() {
  const Clock clock;
  EnetRoomServer server(0, clock, TakeAnyTicket);
  std::atomic<bool> ended = false;
  std::thread service([&] {
    while (!ended) server.Run(0.1);
  });
  // A deque doesn't move its elements when it grows at the end, so references to earlier listeners
  // and players stay valid. The listeners are declared first and thus outlive the sessions that
  // were given them.
  std::deque<Listener> listeners(kSeats);
  std::deque<RoomSession> players;
  std::vector<int> views;
  // Keeps receiving until the player reaches the state, and gives up with an exception after ten
  // seconds.
  const auto until = [&](RoomSession& player, RoomSession::State state) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(10);
    while (player.GetState() != state) {
      if (std::chrono::steady_clock::now() > end)
        throw std::runtime_error("A player doesn't get into the room");
      player.Receive(), std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };
  for (Listener& listener : listeners) {
    RoomSession& player = players.emplace_back(clock, listener);
    // The size already counts the new player, so the names run from "1" to "8".
    const std::string name = player.LocalPlayer()->nickname = ToText(players.size());
    player.Connect(OpenEnetLink("127.0.0.1", server.Port(), clock), HelloOf(name));
    until(player, RoomSession::State::Lobby);
    // The first player is in the room before the second one connects, so the others find it when
    // they join.
    if (players.size() == 1) player.Create("room", {});
    if (players.size() > 1) player.Join("room");
    until(player, RoomSession::State::InRoom);
    views.push_back(player.NewViewId());
    player.MakeObject({views.back(), player.LocalPlayer()->actorNumber, "Avatar", Vec3(0), kNoTurn, {}});
  }
  const Values values = AvatarValues();
  const double used = Play([&] {
    for (std::size_t i = 0; i < players.size(); ++i) {
      players[i].Receive();
      players[i].SendStream(views[i], values);
      players[i].KeepAlive();
    }
  });
  int streamed = 0;
  for (const Listener& listener : listeners) streamed += listener.streamed;
  // At most 40 * 8 * 7 = 2240 can arrive. Nobody receives after the last turn, so what is still on
  // its way then isn't counted.
  std::printf("  %d of %d streams arrived\n", streamed, kTurns * kSeats * (kSeats - 1));
  // Has to come before the join, which waits for the loop to see it. The join in turn has to come
  // before the server and the flag are destroyed, because the thread refers to both.
  ended = true;
  service.join();
  return used;
}

// A UDP socket on the loopback address that doesn't block and closes itself.
struct PlainSocket {
  PlainSocket() {
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    bind(number, reinterpret_cast<sockaddr*>(&address), sizeof address);
    // The port was left at 0, so bind lets the system choose one. Reading the address back puts
    // that port where Send and the relay look for it.
    socklen_t size = sizeof address;
    getsockname(number, reinterpret_cast<sockaddr*>(&address), &size);
  }
  // A copy would close the same descriptor a second time.
  PlainSocket(const PlainSocket&) = delete;
  PlainSocket& operator=(const PlainSocket&) = delete;
  ~PlainSocket() { close(number); }

  void Send(const PlainSocket& to, std::span<const std::byte> message) const {
    sendto(number, message.data(), message.size(), 0, reinterpret_cast<const sockaddr*>(&to.address),
           sizeof to.address);
  }
  // Empty if no message has arrived. The port identifies the sender.
  std::span<const std::byte> Next(in_port_t& port) {
    sockaddr_in sender{};
    socklen_t length = sizeof sender;
    const ssize_t size =
        recvfrom(number, buffer.data(), buffer.size(), 0, reinterpret_cast<sockaddr*>(&sender), &length);
    port = sender.sin_port;
    // With nothing waiting, recvfrom returns -1, which becomes an empty span. A span with a
    // message points into the buffer, so the next call overwrites it.
    return std::span(buffer).first(static_cast<std::size_t>(std::max<ssize_t>(size, 0)));
  }

  // Initialized before the constructor's body runs, which binds it.
  const int number = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
  sockaddr_in address{};
  std::array<std::byte, 2048> buffer;
};

// As with ENet, the players exchange values, and each message has to wake the service's thread.
double PlayOverPlainSockets() {
  PlainSocket service;
  std::array<PlainSocket, kSeats> players;
  std::atomic<bool> ended = false;
  std::thread relay([&] {
    in_port_t sender = 0;
    while (!ended) {
      // Wakes for a message, or after 100 ms at the latest, so the thread notices the end even
      // when nobody sends.
      pollfd work{service.number, POLLIN, 0};
      poll(&work, 1, 100);
      for (auto message = service.Next(sender); !message.empty(); message = service.Next(sender)) {
        for (const PlainSocket& player : players) {
          // Both ports are in network byte order, so they compare without conversion.
          if (player.address.sin_port != sender) service.Send(player, message);
        }
      }
    }
  });
  const Values values = AvatarValues();
  const double used = Play([&] {
    in_port_t sender = 0;
    for (PlainSocket& player : players) {
      for (auto message = player.Next(sender); !message.empty(); message = player.Next(sender))
        wire::Unpack(std::get<wire::Streamed>(*wire::ReadFromService(message)).stream.values, {});
      // Packed anew for each player and turn, so that this work is part of the measured time.
      const wire::Bytes packed = wire::Pack(values);
      player.Send(service, wire::Write(wire::Stream{1, {packed}}));
    }
  });
  ended = true;
  relay.join();
  return used;
}

}

int main() {
  MeasureStateMachine();
  double enet = 0, plain = 0;
  for (int round = 0; round < kRounds; ++round) {  // alternating, so that both run under the same load
    enet += PlayOverEnet();
    plain += PlayOverPlainSockets();
  }
  // Divides by the seconds played: five rounds of 40 turns last 10 seconds, so 0.2 seconds of
  // processor time would print as 20 ms.
  std::printf("a room of 8 over UDP takes %.1f ms of processor time per second\n",
              enet / (kRounds * kTurns * kTurn) * 1000);
  Compare("a room of 8 over UDP, relative to plain sockets", enet / plain, 0, 1.8);
}
