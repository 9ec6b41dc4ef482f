// Measures the server program with a tenth of the players that it must support. They fill the rooms, and send
// the same requests to the backend as the menu does. Then repeats this during each kind of attack.
//
//   bench_crowd [players] [seconds] [part of a row's name]
#include <poll.h>

#include <deque>

#include "bench/avatar_values.h"
#include "bench/compare.h"
#include "bench/crowd_attacks.h"
#include "bench/length.h"

namespace {

constexpr int kSeats = 8;
constexpr double kBetweenStreams = 0.05;
constexpr double kLost = 1000;  // seconds: the connection was closed instead

// --- the menu's checks ---

std::vector<double> AskLikeTheMenu(std::vector<Account>& players, const std::atomic<bool>& ended) {
  struct Check {
    double due, every;
    const char* script;
  };
  struct State {
    std::array<Check, 3> checks;
    double asked = 0;  // 0: no request is pending
  };
  const double start = Now();
  std::vector<State> states;
  std::vector<pollfd> sockets;
  for (std::size_t i = 0; i < players.size(); ++i) {
    const double at = start + 6.0 * static_cast<double>(i) / static_cast<double>(players.size());
    states.push_back({{{{at, 2, "checkInvitation"}, {at + 1, 2, "checkAlreadyLoggedIn"}, {at + 2, 6, ""}}}});
    sockets.push_back({players[i].asker.socket, POLLIN, 0});
  }
  std::vector<double> waits;
  while (!ended) {
    for (std::size_t i = 0; i < players.size(); ++i) {
      Asker& asker = players[i].asker;
      State& state = states[i];
      if (const auto answer = sockets[i].revents ? asker.Receive() : std::nullopt) {
        if (answer->empty() && state.asked > 0) waits.push_back(kLost);
        if (!answer->empty()) waits.push_back(Now() - state.asked);
        state.asked = 0;
        sockets[i].fd = asker.socket;
      }
      if (state.asked > 0) continue;
      Check& next = *std::min_element(state.checks.begin(), state.checks.end(),
                                      [](const Check& a, const Check& b) { return a.due < b.due; });
      if (next.due > Now()) continue;
      state.asked = next.due;
      next.due += next.every;
      const Json arguments{{"sessionTicket", asker.ticket}};
      if (*next.script) {
        asker.Send("RunScript", {{"name", next.script}, {"arguments", arguments}});
      } else {
        asker.Send("Friends", {{"withAvatars", false}});
      }
      sockets[i].fd = asker.socket;  // a closed connection has been reopened
    }
    poll(sockets.data(), sockets.size(), 2);
  }
  for (const State& state : states) {
    if (state.asked > 0) waits.push_back(Now() - state.asked);
  }
  std::sort(waits.begin(), waits.end());
  return waits;
}

// --- the rooms: many players on few sockets, with as few threads as possible ---

class RoomCrowd {
 public:
  static constexpr std::size_t kMost = 4 * kPlayersOfAddress;

  RoomCrowd(std::span<const Account> players, int part, int port) : part_(part) {
    for (std::size_t i = 0; i < players.size(); ++i) {
      const int place = static_cast<int>(i) / kPlayersOfAddress;
      if (place == std::ssize(hosts_)) {
        const ENetAddress own{Loopback(1 + place + part * int{kMost / kPlayersOfAddress}, 0).sin_addr.s_addr,
                              0};
        hosts_.push_back(MakeEnetHost(&own, kPlayersOfAddress, 8 << 20));
      }
      const ENetAddress to{Loopback(0, port).sin_addr.s_addr, static_cast<enet_uint16>(port)};
      ENetPeer* peer = enet_host_connect(hosts_.back().get(), &to, kChannels, 0);
      members_.push_back({peer, players[i].id, players[i].roomTicket});
      peer->data = reinterpret_cast<void*>(i);
    }
    Until(&Member::inLobby, 0, 1);
    Enter(0, 1);
    Enter(1, kSeats);
    const wire::Bytes values = wire::Pack(AvatarValues()), none = wire::Pack(Values{});
    for (Member& member : members_) {
      const int view = member.number * Limits::kViewsPerPlayer + 1;
      Send(member, wire::MakeObject{view, false, "Avatar", Vec3(0), kNoTurn, {none}});
      member.stream = wire::Write(wire::Stream{view, {values}});
    }
  }

  // Returns how many streams arrived, and how many were expected.
  std::pair<std::int64_t, std::int64_t> Play(double seconds) {
    streamed_ = 0;
    const double start = Now(), step = kBetweenStreams / static_cast<double>(members_.size());
    const auto all = static_cast<std::int64_t>(seconds / step);
    for (std::int64_t sent = 0; sent < all; Service()) {
      for (; sent < all && start + static_cast<double>(sent) * step < Now(); ++sent) {
        const Member& member = members_[sent % members_.size()];
        enet_peer_send(member.peer, ChannelOf(Delivery::Newest),
                       MakeEnetPacket(Delivery::Newest, member.stream));
      }
    }
    for (const double end = Now() + 0.5; Now() < end;) Service();
    return {streamed_, all * (kSeats - 1)};
  }

 private:
  struct Member {
    ENetPeer* peer;
    std::string id, ticket;
    bool inLobby = false, inRoom = false;
    int number = 0;
    wire::Bytes stream = {};
  };

  void Send(const Member& member, const wire::FromPlayer& message) {
    enet_peer_send(member.peer, 0, MakeEnetPacket(Delivery::Reliable, wire::Write(message)));
  }
  void Enter(int from, int to) {  // for these seats of each room
    for (std::size_t i = 0; i < members_.size(); ++i) {
      const int seat = static_cast<int>(i) % kSeats;
      const std::string room = Format("room {0} of {1}", i / kSeats, part_);
      if (seat == 0 && from == 0)
        Send(members_[i], wire::CreateRoom{room, {kSeats, {}, {}}, members_[i].id, {}});
      if (seat >= from && seat < to && seat > 0) Send(members_[i], wire::JoinRoom{room, members_[i].id, {}});
    }
    Until(&Member::inRoom, from, to);
  }
  void Until(bool Member::* reached, int from, int to) {
    const double end = Now() + 30;
    const auto isThere = [&] {
      for (std::size_t i = 0; i < members_.size(); ++i) {
        const int seat = static_cast<int>(i) % kSeats;
        const bool counts = reached == &Member::inLobby || (seat >= from && seat < to);
        if (counts && !(members_[i].*reached)) return false;
      }
      return true;
    };
    while (!isThere()) {
      if (Now() > end) throw std::runtime_error("The players don't get into their rooms");
      Service();
    }
  }

  void Service() {
    for (const EnetHost& host : hosts_) {
      ENetEvent event;
      while (enet_host_service(host.get(), &event, 0) > 0) Handle(event);
    }
    std::this_thread::sleep_for(std::chrono::microseconds(500));
  }
  void Handle(const ENetEvent& event) {
    Member& member = members_[reinterpret_cast<std::size_t>(event.peer->data)];
    if (event.type == ENET_EVENT_TYPE_CONNECT) {
      KeepStreams(*event.peer);
      wire::Hello hello;
      hello.application = "bench", hello.version = "1", hello.region = Region::eu;
      hello.username = member.id, hello.token = member.ticket;
      Send(member, hello);
    }
    if (event.type != ENET_EVENT_TYPE_RECEIVE) return;
    const EnetPacket packet(event.packet);
    if (DeliveryOf(event.channelID) == Delivery::Newest) {
      ++streamed_;
      return;
    }
    const auto message = wire::ReadFromService(BytesOf(*packet));
    if (!message) return;
    if (std::holds_alternative<wire::LobbyEntered>(*message)) member.inLobby = true;
    if (const auto* entered = std::get_if<wire::RoomEntered>(&*message))
      member.inRoom = true, member.number = entered->player;
  }

  int part_;
  std::vector<EnetHost> hosts_;
  std::vector<Member> members_;
  std::int64_t streamed_ = 0;
};

double PlayAll(std::deque<RoomCrowd>& crowds, double seconds) {
  std::atomic<std::int64_t> arrived = 0, sent = 0;
  std::vector<std::thread> threads;
  for (RoomCrowd& crowd : crowds) {
    threads.emplace_back([&] {
      const auto [came, all] = crowd.Play(seconds);
      arrived += came, sent += all;
    });
  }
  for (std::thread& thread : threads) thread.join();
  return static_cast<double>(arrived) / static_cast<double>(sent);
}

void Measure(int count, double seconds, const Attack& attack) {
  const Server server;
  std::vector<Account> players = SignIn(count, server.Port(), "player");
  if (std::ssize(players) < count) throw std::runtime_error("Not all players can sign in");
  std::deque<RoomCrowd> crowds;
  for (std::size_t at = 0; at < players.size(); at += RoomCrowd::kMost) {
    const std::size_t size = std::min(RoomCrowd::kMost, players.size() - at);
    crowds.emplace_back(std::span(players).subspan(at, size), static_cast<int>(crowds.size()), server.Port());
  }
  std::atomic<bool> ended = false;
  std::vector<double> waits;
  std::thread menu([&] { waits = AskLikeTheMenu(players, ended); });
  std::thread harm([&] { attack.run(server.Port(), ended); });
  const double before = server.ProcessorSeconds(), start = Now();
  const double share = PlayAll(crowds, seconds);
  const double used = (server.ProcessorSeconds() - before) / (Now() - start),
               megabytes = server.MostMegabytes();
  ended = true;
  menu.join(), harm.join();
  std::printf("%-58s %6.1f %% %8zu %8.0f %8.0f %9.2f %6.0f\n", attack.name, share * 100, waits.size(),
              waits[waits.size() * 99 / 100] * 1000, waits.back() * 1000, used, megabytes);
  Compare("streams that arrive, %", share * 100, 99, 100);
  Compare("ms until the last answer", waits.back() * 1000, 0, 250);
  std::fflush(stdout);
}

}

int main(int count, char** arguments) {
  const int players =
      count > 1 ? std::max(kSeats, std::atoi(arguments[1]) / kSeats * kSeats) : Times(13) * kSeats;
  const double seconds = count > 2 ? std::atof(arguments[2]) : Times(10);
  const std::string wanted = count > 3 ? arguments[3] : "";
  std::printf("%d players in %d rooms\n", players, players / kSeats);
  std::printf("%-58s  streams requests  99 %% ms  most ms processors     MB\n", "attacked by");
  for (const Attack& attack : kAttacks) {
    if (std::string_view(attack.name).find(wanted) != std::string_view::npos)
      Measure(players, seconds, attack);
  }
}
