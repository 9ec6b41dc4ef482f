// The server program with a tenth of the crowd that it must hold: players in full rooms who also ask the
// backend as the menu does. Then the same beside one who wants to harm it.
//
//   bench_crowd [players] [seconds]
#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <deque>
#include <fstream>
#include <thread>

#include "bench/avatar_values.h"
#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "services/rooms/enet_host.h"
#include "services/rooms/messages.h"

namespace {

constexpr int kSeats = 8, kPlayersOfAddress = 32;
constexpr double kBetweenStreams = 0.05;
constexpr double kLost = 1000;  // seconds: the connection ended instead of an answer

double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// --- the server, as a program of its own ---

class Server {
 public:
  Server() {
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("no pipe");
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_adddup2(&actions, ends[1], STDERR_FILENO);
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "rookfall-server";
    std::string path = program, port = "--port", any = "0", data = "--data", folder = folder_;
    char* arguments[] = {path.data(), port.data(), any.data(), data.data(), folder.data(), nullptr};
    if (posix_spawn(&id_, path.c_str(), &actions, nullptr, arguments, environ) != 0)
      throw std::runtime_error("The server program lies not beside this one");
    posix_spawn_file_actions_destroy(&actions);
    close(ends[1]);
    output_ = fdopen(ends[0], "r");
    char line[500];
    while (port_ == 0 && fgets(line, sizeof line, output_)) std::sscanf(line, "Rooms on UDP port %d", &port_);
    listening_ = std::thread([this] {  // what it says must not fill the pipe
      char text[500];
      while (fgets(text, sizeof text, output_)) {
      }
    });
  }
  ~Server() {
    kill(id_, SIGTERM);
    waitpid(id_, nullptr, 0);
    listening_.join();
    fclose(output_);
    std::filesystem::remove_all(folder_);
  }
  int Port() const { return port_; }
  double ProcessorSeconds() const {
    std::ifstream file("/proc/" + std::to_string(id_) + "/stat");
    std::string word;
    double ticks = 0;
    for (int i = 1; i <= 15 && file >> word; ++i) {
      if (i >= 14) ticks += std::stod(word);  // of its own and of the system
    }
    return ticks / static_cast<double>(sysconf(_SC_CLK_TCK));
  }
  double Megabytes() const {
    std::ifstream file("/proc/" + std::to_string(id_) + "/statm");
    double all = 0, resident = 0;
    file >> all >> resident;
    return resident * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1e6;
  }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / ("rookfall-bench-" + Random().Guid());
  pid_t id_ = 0;
  int port_ = 0;
  FILE* output_ = nullptr;
  std::thread listening_;
};

// --- one kept connection to the backend ---

sockaddr_in Loopback(int address, int port) {  // 127.0.0.1 and following: players of many addresses
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(static_cast<std::uint16_t>(port));
  at.sin_addr.s_addr = htonl(INADDR_LOOPBACK + static_cast<unsigned>(address));
  return at;
}

class Asker {
 public:
  Asker(int address, int port) : address_(address), port_(port) { Open(); }
  Asker(Asker&& other) noexcept { *this = std::move(other); }
  Asker& operator=(Asker&& other) noexcept {
    std::swap(socket, other.socket);
    std::swap(ticket, other.ticket);
    std::swap(address_, other.address_), std::swap(port_, other.port_), std::swap(received_, other.received_);
    return *this;
  }
  ~Asker() {
    if (socket >= 0) close(socket);
  }

  void Send(const std::string& operation, const Json& arguments) {
    const std::string body = JsonText({{"operation", operation},
                                       {"ticket", ""},
                                       {"arguments", arguments},
                                       {"process", std::to_string(socket)},
                                       {"number", 1},
                                       {"seen", 0}});
    const std::string text =
        Format("POST /backend HTTP/1.1\r\nHost: bench\r\nX-Ticket: {0}\r\nContent-Length: {1}\r\n\r\n{2}",
               ticket, body.size(), body);
    for (std::size_t sent = 0; sent < text.size();) {
      const ssize_t size = send(socket, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
      if (size <= 0) return;
      sent += static_cast<std::size_t>(size);
    }
  }
  // The answer's body once it has come whole; an empty one when the connection is gone.
  std::optional<std::string> Receive() {
    std::array<char, 64 * 1024> bytes;
    const ssize_t size = recv(socket, bytes.data(), bytes.size(), 0);
    if (size <= 0) {
      close(socket);
      Open();
      return "";
    }
    received_.append(bytes.data(), static_cast<std::size_t>(size));
    const auto head = received_.find("\r\n\r\n"), length = received_.find("Content-Length: ");
    if (head == received_.npos || length == received_.npos) return {};
    const std::size_t whole = head + 4 + std::stoul(received_.substr(length + 16, 12));
    if (received_.size() < whole) return {};
    return std::exchange(received_, {}).substr(head + 4);
  }
  Json Ask(const std::string& operation, const Json& arguments) {
    Send(operation, arguments);
    std::optional<std::string> answer;
    while (!answer) answer = Receive();
    const Json read = ParseJson(*answer, "The server's answer").value_or(Json::object());
    return read.value("result", Json());
  }

  int socket = -1;
  std::string ticket;

 private:
  void Open() {
    received_.clear();
    socket = ::socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in own = Loopback(address_, 0), to = Loopback(0, port_);
    const int now = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &now, sizeof now);
    bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own);
    connect(socket, reinterpret_cast<const sockaddr*>(&to), sizeof to);
  }
  int address_ = 0, port_ = 0;
  std::string received_;
};

struct Player {
  Asker asker;
  std::string id, roomTicket;
};

std::vector<Player> SignIn(int count, int port) {
  std::vector<Player> players;
  for (int i = 0; i < count; ++i) {
    Player player{Asker(1 + i / kPlayersOfAddress, port), {}, {}};
    const std::string name = "player " + std::to_string(i);
    const Json identity{{"kind", 2}, {"value", name}, {"password", ""}};
    const Json login =
        player.asker.Ask("Login", {{"identity", identity}, {"create", true}, {"installation", name}});
    player.id = login.value("playFabId", "");
    player.asker.ticket = login.value("sessionTicket", "");
    player.asker.Ask("WriteUserData",
                     {{"texts", {{"Progress", "{\"CurrentLevel\":1}"}}}, {"keysToRemove", Json::array()}});
    player.roomTicket = player.asker.Ask("RealtimeTicket", {{"applicationId", "bench"}}).get<std::string>();
    players.push_back(std::move(player));
  }
  return players;
}

// --- the menu's checks ---

std::vector<double> AskLikeTheMenu(std::vector<Player>& players, const std::atomic<bool>& ended) {
  struct Check {
    double due, every;
    const char* script;
  };
  struct State {
    std::array<Check, 3> checks;
    double asked = 0;  // 0: no answer is missing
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
        sockets[i].fd = asker.socket;  // a closed connection was opened anew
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
    }
    poll(sockets.data(), sockets.size(), 2);
  }
  for (const State& state : states) {
    if (state.asked > 0) waits.push_back(Now() - state.asked);
  }
  std::sort(waits.begin(), waits.end());
  return waits;
}

// --- the rooms: many players on few sockets, and on as few threads as a core can play ---

class RoomCrowd {
 public:
  static constexpr std::size_t kMost = 4 * kPlayersOfAddress;

  RoomCrowd(std::span<const Player> players, int part, int port) : part_(part) {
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

  // How many streams arrived, and how many should have.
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
  void Enter(int from, int to) {  // these seats of each room
    for (std::size_t i = 0; i < members_.size(); ++i) {
      const int seat = static_cast<int>(i) % kSeats;
      const std::string room = Format("room {0} of {1}", i / kSeats, part_);
      if (seat == 0 && from == 0) Send(members_[i], wire::CreateRoom{room, {kSeats, {}, {}}, "", {}});
      if (seat >= from && seat < to && seat > 0) Send(members_[i], wire::JoinRoom{room, "", {}});
    }
    Until(&Member::inRoom, from, to);
  }
  void Until(bool Member::*reached, int from, int to) {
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

// --- who wants to harm: the largest texts again and again, and an address that only opens connections ---

void Harm(int port, const std::atomic<bool>& ended) {
  std::vector<Player> one = SignIn(1, port);
  std::array<Json, 2> texts{Json::object(), Json::object()};
  for (std::size_t which = 0; which < texts.size(); ++which) {
    for (int key = 0; key < 18; ++key) {
      Json wide = Json::object();
      for (int i = 0; i < 450; ++i) wide["m" + std::to_string(which ? i : 449 - i)] = static_cast<int>(which);
      texts[which]["k" + std::to_string(key)] = JsonText(wide);
    }
  }
  std::vector<Asker> silent;
  for (int i = 0; !ended; ++i) {
    if (silent.size() > 300) silent.clear();
    silent.emplace_back(200, port);
    one[0].asker.Ask("WriteUserData", {{"texts", texts[i % 2]}, {"keysToRemove", Json::array()}});
  }
}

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

void Measure(int count, double seconds, bool harmed) {
  const Server server;
  std::vector<Player> players = SignIn(count, server.Port());
  std::deque<RoomCrowd> crowds;
  for (std::size_t at = 0; at < players.size(); at += RoomCrowd::kMost) {
    const std::size_t size = std::min(RoomCrowd::kMost, players.size() - at);
    crowds.emplace_back(std::span(players).subspan(at, size), static_cast<int>(crowds.size()), server.Port());
  }
  std::atomic<bool> ended = false;
  std::vector<double> waits;
  std::thread menu([&] { waits = AskLikeTheMenu(players, ended); });
  std::thread harm([&] {
    if (harmed) Harm(server.Port(), ended);
  });
  const double before = server.ProcessorSeconds(), start = Now();
  const double share = PlayAll(crowds, seconds);
  const double used = (server.ProcessorSeconds() - before) / (Now() - start), megabytes = server.Megabytes();
  ended = true;
  menu.join(), harm.join();
  std::printf(
      "%d players in %d rooms%s: %.1f %% of the streams (at least 99), %zu requests, 99 %% within %.0f ms, "
      "the "
      "longest %.0f ms (at most 250); %.2f processors, %.0f MB\n",
      count, count / kSeats, harmed ? " beside one who harms" : "", share * 100, waits.size(),
      waits[waits.size() * 99 / 100] * 1000, waits.back() * 1000, used, megabytes);
}

}

int main(int count, char** arguments) {
  const int players = count > 1 ? std::max(kSeats, std::atoi(arguments[1]) / kSeats * kSeats) : 13 * kSeats;
  const double seconds = count > 2 ? std::atof(arguments[2]) : 10;
  Measure(players, seconds, false);
  Measure(players, seconds, true);
}
