#include "engine/net/http_server.h"

#include <thread>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/http_library.h"

struct HttpServer::Parts {
  HttpServerOptions options;
  HttpMounts mounts;
  std::unique_ptr<httplib::Server> server;
  std::thread thread;
  int port = 0;

  bool Make();
  void SetLimits();
  void TakeRequests();
  bool Listen();

  void Answer(const httplib::Request& received, std::string body, httplib::Response& response) const;
  std::optional<std::string> ReadBody(const httplib::ContentReader& read, httplib::Response& response) const;
};

namespace {

constexpr std::size_t kLongestTarget = 2048;
constexpr std::size_t kRequestsPerConnection = 10'000;

using Handled = httplib::Server::HandlerResponse;

// Before anything of the body is read.
Handled RefuseOddRequests(const httplib::Request& request, httplib::Response& response) {
  constexpr std::array kMethods{"GET", "HEAD", "POST", "PUT"};
  if (std::find(kMethods.begin(), kMethods.end(), request.method) == kMethods.end()) {
    response.status = 405;
  } else if (request.target.size() > kLongestTarget) {
    response.status = 414;
  } else {
    return Handled::Unhandled;
  }
  return Handled::Handled;
}

}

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
  return parts_->port;
}

void HttpServer::Parts::Answer(const httplib::Request& received, std::string body,
                               httplib::Response& response) const {
  HttpRequest request{.method = received.method, .address = received.target, .from = received.remote_addr};
  for (const auto& [name, value] : received.headers) request.headers[name] = value;
  if (received.method != "GET" && received.method != "HEAD") request.body = std::move(body);
  HttpAnswer answer = mounts.Answer(std::move(request)).value_or(HttpAnswer{.status = 404});
  response.status = answer.status;
  for (const auto& [name, value] : answer.headers) response.set_header(name, value);
  if (!answer.body.empty()) response.body = std::move(answer.body);
  if (!response.body.empty() && !response.has_header("Content-Type")) {
    response.set_header("Content-Type", "application/json");
  }
}

bool HttpServer::Parts::Make() {
  if (options.certificateFile.empty()) {
    server = std::make_unique<httplib::Server>();
  } else {
    server = std::make_unique<httplib::SSLServer>(options.certificateFile.c_str(), options.keyFile.c_str());
  }
  if (server->is_valid()) return true;
  Log::Error("The certificate " + options.certificateFile + " and its key can't be used.");
  return false;
}

void HttpServer::Parts::SetLimits() {
  server->new_task_queue = [count = options.connections] {
    return new httplib::ThreadPool(static_cast<std::size_t>(count));  // the library deletes it
  };
  server->set_keep_alive_max_count(kRequestsPerConnection);
  server->set_keep_alive_timeout(options.idleSeconds);
  server->set_tcp_nodelay(true);
  server->set_payload_max_length(options.largestBody);
  server->set_pre_routing_handler(RefuseOddRequests);
}

void HttpServer::Parts::TakeRequests() {
  server->Get(".*", [this](const auto& request, auto& response) { Answer(request, {}, response); });
  const auto withBody = [this](const auto& request, auto& response, const httplib::ContentReader& read) {
    if (const auto body = ReadBody(read, response)) Answer(request, *body, response);
  };
  server->Post(".*", withBody);
  server->Put(".*", withBody);
}

// The library's own limit covers neither bodies in chunks nor packed ones.
std::optional<std::string> HttpServer::Parts::ReadBody(const httplib::ContentReader& read,
                                                       httplib::Response& response) const {
  std::string body;
  bool tooLarge = false;
  const bool whole = read([&](const char* data, std::size_t size) {
    tooLarge = size > options.largestBody - body.size();
    if (!tooLarge) body.append(data, size);
    return !tooLarge;
  });
  if (tooLarge) response.status = 413;
  return whole ? std::optional(std::move(body)) : std::nullopt;
}

bool HttpServer::Parts::Listen() {
  const bool bound = options.port == 0 ? (port = server->bind_to_any_port(options.host)) > 0
                                       : server->bind_to_port(options.host, port = options.port);
  if (!bound) {
    Log::Error(Format("Port {0} of {1} can't be used.", options.port, options.host));
    return false;
  }
  thread = std::thread([this] { server->listen_after_bind(); });
  while (!server->is_running()) std::this_thread::yield();  // Stop() has no effect before
  return true;
}

bool HttpServer::Start() {
  if (!parts_->Make()) return false;
  parts_->SetLimits();
  parts_->TakeRequests();
  return parts_->Listen();
}

void HttpServer::Stop() {
  if (!parts_->thread.joinable()) return;
  parts_->server->stop();
  parts_->thread.join();
}
