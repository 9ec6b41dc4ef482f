#include "engine/net/http_server.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <deque>
#include <thread>
#include <unordered_set>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/rate_limit.h"
#include "engine/storage/files.h"

namespace {

constexpr std::size_t kLongestTarget = 2048;
// Bytes for the head of a request, and for reading its body.
constexpr std::size_t kConnectionMemory = 16 * 1024;
// HTTPS connections that an address may open per second; each delays all others by 2 ms.
constexpr int kHandshakes = 20;
constexpr auto kStopTimeout = std::chrono::seconds(1);  // time for sending the last answers
// Time between two checks for late clients. It is so short that nobody can use up all connections in the
// meantime.
constexpr auto kBetweenChecks = std::chrono::milliseconds(50);

using Time = std::chrono::steady_clock::time_point;

// A client's connection. The library detects silent clients, but not those that send one byte per second.
struct Client {
  int socket;
  Time deadline;  // for the next step; Time::max() while a handler runs
  bool hasSentRequest = false;
};

// A request that the server is processing.
struct Exchange {
  HttpRequest request = {};
  std::string body = {};
  MHD_Connection* connection = nullptr;
  Client* client = nullptr;
  bool begun = false, tooLarge = false, handled = false;
  MHD_Response* response = nullptr;
  unsigned status = 0;
};

// In any other encoding, even an empty one, a body has no length and no end: the library would wait until the
// client is late.
bool HasUnknownEncoding(MHD_Connection* connection) {
  const char* encoding = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, "Transfer-Encoding");
  return encoding && ToLower(encoding) != "chunked";
}

int RefusalOf(const Exchange& exchange) {  // 0: not refused
  constexpr std::array kMethods{"GET", "HEAD", "POST", "PUT"};
  const HttpRequest& request = exchange.request;
  if (std::find(kMethods.begin(), kMethods.end(), request.method) == kMethods.end()) return 405;
  if (request.address.size() > kLongestTarget) return 414;
  return HasUnknownEncoding(exchange.connection) ? 400 : 0;
}

// Returns whether the client has sent data that hasn't been read yet.
bool HasUnreadData(const Client& client) {
  char first = 0;
  return recv(client.socket, &first, 1, MSG_PEEK | MSG_DONTWAIT) > 0;
}

std::string AddressOf(const sockaddr* client) {
  std::array<char, INET_ADDRSTRLEN> text{};
  if (client && client->sa_family == AF_INET)
    inet_ntop(AF_INET, &reinterpret_cast<const sockaddr_in*>(client)->sin_addr, text.data(), text.size());
  return text.data();
}

void SetAnswer(Exchange& exchange, HttpAnswer answer) {
  if (!answer.body.empty() && answer.Header("Content-Type").empty())
    answer.headers["Content-Type"] = "application/json";
  exchange.status = static_cast<unsigned>(answer.status);
  exchange.response =
      MHD_create_response_from_buffer(answer.body.size(), answer.body.data(), MHD_RESPMEM_MUST_COPY);
  for (const auto& [name, value] : answer.headers)
    MHD_add_response_header(exchange.response, name.c_str(), value.c_str());
}

// Each connection needs a file descriptor. Most systems allow only a few by default, but more on request.
std::size_t OpenableConnections(int wanted) {
  constexpr rlim_t kOthers = 128;  // databases, logs and so on
  rlimit limit{};
  getrlimit(RLIMIT_NOFILE, &limit);
  const rlim_t needed = static_cast<rlim_t>(wanted) + kOthers;
  if (limit.rlim_cur < needed) {
    limit.rlim_cur = std::min(limit.rlim_max, needed);
    setrlimit(RLIMIT_NOFILE, &limit);
  }
  return std::min(needed, std::max(limit.rlim_cur, 2 * kOthers)) - kOthers;
}

}

struct HttpServer::Parts {
  HttpServerOptions options;
  HttpMounts mounts;
  std::string certificate, key, problem;
  std::size_t capacity = 0;  // how many connections the system allows
  MHD_Daemon* daemon = nullptr;
  RateLimit handshakes{kHandshakes, 1};  // used only on the library's thread

  std::mutex mutex;                      // protects everything below
  std::condition_variable asked, ended;  // there is work; something has finished
  std::deque<Exchange*> waiting;
  std::unordered_set<Client*> clients;
  int unanswered = 0;  // requests that were passed to the handlers and whose answers haven't been sent yet
  bool stopping = false;
  std::vector<std::thread> threads;

  bool Listen();
  void AddClient(MHD_Connection* connection, void** client);
  void RemoveClient(Client* client);
  MHD_Result Take(Exchange& exchange, const char* data, std::size_t* size);
  void ReadHead(Exchange& exchange);
  bool HandOver(Exchange& exchange);
  MHD_Result Reply(Exchange& exchange);
  void End(Exchange* exchange);
  void Work();
  Time DeadlineIfCrowded(const Client& client) const;
  Time DeadlineForSilentClients() const;
  void CloseLateClients();
  void SetDeadline(Client* client, int seconds) {
    const std::lock_guard lock(mutex);
    client->deadline = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
  }
};

HttpServer::HttpServer(HttpServerOptions options) : parts_(std::make_unique<Parts>()) {
  parts_->options = std::move(options);
}

HttpServer::~HttpServer() {
  Stop();
}

void HttpServer::Mount(const std::string& prefix, HttpHandler handler) {
  parts_->mounts.Set(prefix, std::move(handler));
}

int HttpServer::Port() const {
  const auto* info =
      parts_->daemon ? MHD_get_daemon_info(parts_->daemon, MHD_DAEMON_INFO_BIND_PORT) : nullptr;
  return info ? info->port : 0;
}

// --- connections, on the library's thread ---

void HttpServer::Parts::AddClient(MHD_Connection* connection, void** client) {
  const auto* info = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD);
  auto* made = new Client{info->connect_fd, {}};
  *client = made;
  SetDeadline(made, options.requestSeconds);
  const std::lock_guard lock(mutex);
  clients.insert(made);
}

void HttpServer::Parts::RemoveClient(Client* client) {
  const std::lock_guard lock(mutex);
  clients.erase(client);
  delete client;
}

// Called with the head of a request, with each part of its body, at its end, and when its answer is ready.
MHD_Result HttpServer::Parts::Take(Exchange& exchange, const char* data, std::size_t* size) {
  if (!std::exchange(exchange.begun, true)) {
    exchange.client = static_cast<Client*>(
        MHD_get_connection_info(exchange.connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
    if (const int refusal = RefusalOf(exchange)) {
      SetAnswer(exchange, {.status = refusal});
      return Reply(exchange);
    }
    ReadHead(exchange);
    if (auto refusal = options.refuse ? options.refuse(exchange.request) : std::nullopt)
      SetAnswer(exchange, std::move(*refusal));
    return MHD_YES;
  }
  // The body of a refused request is read and discarded, so that the client receives the reason.
  if (*size > 0) {
    exchange.tooLarge |= *size > options.largestBody - exchange.body.size();
    if (!exchange.tooLarge && !exchange.response) exchange.body.append(data, *size);
    *size = 0;
    return MHD_YES;
  }
  if (exchange.tooLarge && !exchange.response) SetAnswer(exchange, {.status = 413});
  if (exchange.response) return Reply(exchange);
  HttpRequest& request = exchange.request;
  if (request.method != "GET" && request.method != "HEAD") request.body = std::move(exchange.body);
  return HandOver(exchange) ? MHD_YES : MHD_NO;
}

void HttpServer::Parts::ReadHead(Exchange& exchange) {
  HttpRequest& request = exchange.request;
  const auto* info = MHD_get_connection_info(exchange.connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS);
  request.from = AddressOf(info ? info->client_addr : nullptr);
  MHD_get_connection_values(
      exchange.connection, MHD_HEADER_KIND,
      [](void* headers, MHD_ValueKind, const char* name, const char* value) {
        // If a header is repeated, the library uses the first one: for example, to find the end of the body.
        auto& known = *static_cast<HttpHeaders*>(headers);
        if (!known.Contains(name)) known[name] = value ? value : "";
        return MHD_YES;
      },
      &request.headers);
}

// Suspends the connection until a thread has created the answer. Returns false if the server is stopping,
// which closes the connection.
bool HttpServer::Parts::HandOver(Exchange& exchange) {
  const std::lock_guard lock(mutex);
  if (stopping) return false;
  MHD_suspend_connection(exchange.connection);
  exchange.client->deadline = Time::max();
  exchange.handled = true;
  ++unanswered;
  waiting.push_back(&exchange);
  asked.notify_one();
  return true;
}

MHD_Result HttpServer::Parts::Reply(Exchange& exchange) {
  SetDeadline(exchange.client, options.answerSeconds);
  return MHD_queue_response(exchange.connection, exchange.status, exchange.response);
}

void HttpServer::Parts::End(Exchange* exchange) {
  if (!exchange) return;
  if (exchange->client) SetDeadline(exchange->client, options.requestSeconds);
  if (exchange->response) MHD_destroy_response(exchange->response);
  const std::lock_guard lock(mutex);
  if (exchange->client) exchange->client->hasSentRequest = true;
  if (exchange->handled && --unanswered == 0) ended.notify_all();
  delete exchange;
}

// --- the server's own threads ---

void HttpServer::Parts::Work() {
  std::unique_lock lock(mutex);
  for (;;) {
    asked.wait(lock, [this] { return stopping || !waiting.empty(); });
    if (waiting.empty()) return;
    Exchange& exchange = *waiting.front();
    waiting.pop_front();
    lock.unlock();
    SetAnswer(exchange, mounts.Answer(std::move(exchange.request)).value_or(HttpAnswer{.status = 404}));
    MHD_resume_connection(exchange.connection);
    lock.lock();
  }
}

// When connections run short, the ones that have never sent a request are closed first.
Time HttpServer::Parts::DeadlineIfCrowded(const Client& client) const {
  return client.hasSentRequest ? client.deadline
                               : client.deadline - std::chrono::seconds(options.requestSeconds);
}

// Keeps a quarter of all connections free. If more are in use, some silent clients are disconnected before
// their time is up: those that may only stay until the returned time.
Time HttpServer::Parts::DeadlineForSilentClients() const {
  const std::size_t most = capacity - capacity / 4;
  if (clients.size() <= most) return Time::min();
  std::vector<Time> ends;
  for (const Client* client : clients) ends.push_back(DeadlineIfCrowded(*client));
  const auto first = ends.begin() + static_cast<std::ptrdiff_t>(ends.size() - most);
  std::nth_element(ends.begin(), first, ends.end());
  return *first;
}

void HttpServer::Parts::CloseLateClients() {
  std::unique_lock lock(mutex);
  while (!stopping) {
    const Time now = std::chrono::steady_clock::now(), end = DeadlineForSilentClients();
    for (const Client* client : clients) {
      const bool isLate = client->deadline < now;
      if (isLate || (DeadlineIfCrowded(*client) < end && !HasUnreadData(*client)))
        shutdown(client->socket, SHUT_RDWR);  // the library then closes the connection
    }
    ended.wait_for(lock, kBetweenChecks, [this] { return stopping; });
  }
}

bool HttpServer::Parts::Listen() {
  const auto welcome = [](void* self, const sockaddr* client, socklen_t) {
    auto& parts = *static_cast<Parts*>(self);
    const double now =
        std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    return parts.certificate.empty() || parts.handshakes.Take(AddressOf(client), now) ? MHD_YES : MHD_NO;
  };
  const auto access = [](void* self, MHD_Connection* connection, const char*, const char* method, const char*,
                         const char* data, std::size_t* size, void** exchange) {
    auto& asked = *static_cast<Exchange*>(*exchange);
    if (!asked.begun) asked.connection = connection, asked.request.method = method;
    return static_cast<Parts*>(self)->Take(asked, data, size);
  };
  const auto begin = [](void*, const char* target, MHD_Connection*) -> void* {
    return new Exchange{.request = {.address = target}};
  };
  const auto end = [](void* self, MHD_Connection*, void** exchange, MHD_RequestTerminationCode) {
    static_cast<Parts*>(self)->End(static_cast<Exchange*>(std::exchange(*exchange, nullptr)));
  };
  const auto connected = [](void* self, MHD_Connection* connection, void** client,
                            MHD_ConnectionNotificationCode code) {
    auto& parts = *static_cast<Parts*>(self);
    if (code == MHD_CONNECTION_NOTIFY_STARTED) parts.AddClient(connection, client);
    if (code == MHD_CONNECTION_NOTIFY_CLOSED) parts.RemoveClient(static_cast<Client*>(*client));
  };
  const auto log = [](void* self, const char* format, va_list values) {
    std::array<char, 300> text{};
    std::vsnprintf(text.data(), text.size(), format, values);
    auto& parts = *static_cast<Parts*>(self);
    // Later messages only say that the server can't start.
    if (parts.problem.empty()) parts.problem = Trim(text.data());
  };
  using Log = void (*)(void*, const char*, va_list);
  using Begin = void* (*)(void*, const char*, MHD_Connection*);

  sockaddr_in address{};
  address.sin_family = AF_INET;
  address.sin_port = htons(static_cast<std::uint16_t>(options.port));
  inet_pton(AF_INET, options.host.c_str(), &address.sin_addr);
  std::vector<MHD_OptionItem> tls;
  if (!certificate.empty()) {
    tls.push_back({MHD_OPTION_HTTPS_MEM_CERT, 0, certificate.data()});
    tls.push_back({MHD_OPTION_HTTPS_MEM_KEY, 0, key.data()});
  }
  tls.push_back({MHD_OPTION_END, 0, nullptr});
  capacity = OpenableConnections(options.connections);
  const unsigned flags = MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME | MHD_USE_ERROR_LOG |
                         (certificate.empty() ? 0u : unsigned{MHD_USE_TLS});
  daemon = MHD_start_daemon(
      flags, static_cast<std::uint16_t>(options.port), static_cast<MHD_AcceptPolicyCallback>(welcome), this,
      static_cast<MHD_AccessHandlerCallback>(access), this, MHD_OPTION_EXTERNAL_LOGGER, static_cast<Log>(log),
      this, MHD_OPTION_URI_LOG_CALLBACK, static_cast<Begin>(begin), this, MHD_OPTION_NOTIFY_COMPLETED,
      static_cast<MHD_RequestCompletedCallback>(end), this, MHD_OPTION_NOTIFY_CONNECTION,
      static_cast<MHD_NotifyConnectionCallback>(connected), this, MHD_OPTION_SOCK_ADDR, &address,
      MHD_OPTION_CONNECTION_MEMORY_LIMIT, kConnectionMemory, MHD_OPTION_CONNECTION_TIMEOUT,
      static_cast<unsigned>(options.idleSeconds), MHD_OPTION_CONNECTION_LIMIT,
      static_cast<unsigned>(capacity), MHD_OPTION_PER_IP_CONNECTION_LIMIT,
      static_cast<unsigned>(options.connectionsOfAddress), MHD_OPTION_ARRAY, tls.data(), MHD_OPTION_END);
  return daemon != nullptr;
}

bool HttpServer::Start() {
  Parts& parts = *parts_;
  const HttpServerOptions& options = parts.options;
  if (!options.certificateFile.empty()) {
    parts.certificate = Files::Read(options.certificateFile).value_or("");
    parts.key = Files::Read(options.keyFile).value_or("");
    if (parts.certificate.empty() || parts.key.empty()) {
      Log::Error((parts.certificate.empty() ? options.certificateFile : options.keyFile) + " can't be read");
      return false;
    }
  }
  if (!parts.Listen()) {
    Log::Error(Format("Port {0} of {1} can't be served: {2}", options.port, options.host, parts.problem));
    return false;
  }
  for (int i = 0; i < options.threads; ++i) parts.threads.emplace_back([&parts] { parts.Work(); });
  parts.threads.emplace_back([&parts] { parts.CloseLateClients(); });
  return true;
}

void HttpServer::Stop() {
  Parts& parts = *parts_;
  if (!parts.daemon) return;
  const int listening = MHD_quiesce_daemon(parts.daemon);  // accepts no new connections
  {
    std::unique_lock lock(parts.mutex);
    parts.ended.wait_for(lock, kStopTimeout, [&] { return parts.unanswered == 0; });
    parts.stopping = true;
    parts.asked.notify_all();
    parts.ended.notify_all();
  }
  for (std::thread& thread : parts.threads) thread.join();
  parts.threads.clear();
  MHD_stop_daemon(std::exchange(parts.daemon, nullptr));
  close(listening);
}
