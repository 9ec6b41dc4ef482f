// Runs the server as a separate program, with accounts that send it requests over HTTP.
#pragma once

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/base/json.h"
#include "engine/base/random.h"
#include "engine/base/text.h"

inline constexpr int kPlayersOfAddress = 32;

inline double Now() {
  return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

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
    while (port_ == 0 && fgets(line, sizeof line, output_))
      std::sscanf(line, "%*s %*s %*s Rooms on UDP port %d", &port_);  // after the time
    if (port_ == 0) throw std::runtime_error("The server doesn't start");
    listening_ = std::thread([this] {  // so that its output doesn't fill the pipe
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
      if (i >= 14) ticks += std::stod(word);  // user and system time
    }
    return ticks / static_cast<double>(sysconf(_SC_CLK_TCK));
  }
  double MostMegabytes() const {  // the highest memory use so far
    std::ifstream file("/proc/" + std::to_string(id_) + "/status");
    std::string word;
    double kilobytes = 0;
    while (file >> word && word != "VmHWM:") {
    }
    file >> kilobytes;
    return kilobytes / 1000;
  }

 private:
  std::string folder_ = std::filesystem::temp_directory_path() / ("rookfall-bench-" + Random().Guid());
  pid_t id_ = 0;
  int port_ = 0;
  FILE* output_ = nullptr;
  std::thread listening_;
};

// Returns 127.0.0.1 and the following addresses, because players need different ones.
inline sockaddr_in Loopback(int address, int port) {
  sockaddr_in at{};
  at.sin_family = AF_INET;
  at.sin_port = htons(static_cast<std::uint16_t>(port));
  at.sin_addr.s_addr = htonl(INADDR_LOOPBACK + static_cast<unsigned>(address));
  return at;
}

// A persistent connection to the backend.
class Asker {
 public:
  Asker(int address, int port) : address_(address), port_(port) { Open(); }
  Asker(Asker&& other) noexcept { *this = std::move(other); }
  Asker& operator=(Asker&& other) noexcept {
    std::swap(socket, other.socket);
    std::swap(ticket, other.ticket);
    std::swap(address_, other.address_), std::swap(port_, other.port_), std::swap(received_, other.received_);
    std::swap(number_, other.number_);
    return *this;
  }
  ~Asker() {
    if (socket >= 0) close(socket);
  }

  void Send(const std::string& operation, const Json& arguments) {
    if (IsClosed()) OpenAnew();
    const std::string body = JsonText({{"operation", operation},
                                       {"ticket", ""},
                                       {"arguments", arguments},
                                       {"process", std::to_string(socket)},
                                       {"number", ++number_}});
    const std::string text =
        Format("POST /backend HTTP/1.1\r\nHost: bench\r\nX-Ticket: {0}\r\nContent-Length: {1}\r\n\r\n{2}",
               ticket, body.size(), body);
    for (std::size_t sent = 0; sent < text.size();) {
      const ssize_t size = send(socket, text.data() + sent, text.size() - sent, MSG_NOSIGNAL);
      if (size <= 0) return;
      sent += static_cast<std::size_t>(size);
    }
  }
  // Returns the body of the answer once it is complete, or an empty text if the connection was closed.
  std::optional<std::string> Receive() {
    std::array<char, 64 * 1024> bytes;
    const ssize_t size = recv(socket, bytes.data(), bytes.size(), 0);
    if (size <= 0) {
      OpenAnew();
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
  bool IsClosed() const {  // by the server, while no request was pending
    char next = 0;
    return recv(socket, &next, 1, MSG_PEEK | MSG_DONTWAIT) == 0;
  }
  void OpenAnew() {
    close(socket);
    Open();
  }
  void Open() {
    received_.clear();
    socket = ::socket(AF_INET, SOCK_STREAM, 0);
    const sockaddr_in own = Loopback(address_, 0), to = Loopback(0, port_);
    const int now = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &now, sizeof now);
    bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own);
    connect(socket, reinterpret_cast<const sockaddr*>(&to), sizeof to);
  }
  int address_ = 0, port_ = 0, number_ = 0;
  std::string received_;
};

struct Account {
  Asker asker;
  std::string id, roomTicket;
};

// Leaves out players that the server refuses.
inline std::vector<Account> SignIn(int count, int port, const std::string& kind, int firstAddress = 1) {
  std::vector<Account> players;
  for (int i = 0; i < count; ++i) {
    Account player{Asker(firstAddress + i / kPlayersOfAddress, port), {}, {}};
    const std::string name = kind + std::to_string(i);
    const Json identity{{"kind", 2}, {"value", name}, {"password", ""}};
    const Json login =
        player.asker.Ask("Login", {{"identity", identity}, {"create", true}, {"installation", name}});
    if (!login.is_object()) continue;
    player.id = login.value("playFabId", "");
    player.asker.ticket = login.value("sessionTicket", "");
    player.asker.Ask("WriteUserData",
                     {{"texts", {{"Progress", "{\"CurrentLevel\":1}"}}}, {"keysToRemove", Json::array()}});
    player.roomTicket = player.asker.Ask("RealtimeTicket", {{"applicationId", "bench"}}).get<std::string>();
    players.push_back(std::move(player));
  }
  return players;
}
