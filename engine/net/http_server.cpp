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

  void Answer(const httplib::Request& received, std::string body, httplib::Response& response) const;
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

bool HttpServer::Start() {
  const HttpServerOptions& options = parts_->options;
  if (options.certificateFile.empty()) {
    parts_->server = std::make_unique<httplib::Server>();
  } else {
    parts_->server =
        std::make_unique<httplib::SSLServer>(options.certificateFile.c_str(), options.keyFile.c_str());
  }
  httplib::Server& server = *parts_->server;
  if (!server.is_valid()) {
    Log::Error("The certificate " + options.certificateFile + " and its key can't be used.");
    return false;
  }

  server.new_task_queue = [count = options.connections] {
    return new httplib::ThreadPool(static_cast<std::size_t>(count));  // the library deletes it
  };
  server.set_keep_alive_max_count(kRequestsPerConnection);
  server.set_keep_alive_timeout(options.idleSeconds);
  server.set_tcp_nodelay(true);
  server.set_payload_max_length(options.largestBody);
  server.set_pre_routing_handler(RefuseOddRequests);
  server.Get(".*", [parts = parts_.get()](const auto& request, auto& response) {
    parts->Answer(request, {}, response);
  });
  // The library's own limit covers neither bodies in chunks nor packed ones.
  const auto withBody = [parts = parts_.get()](const httplib::Request& request, httplib::Response& response,
                                               const httplib::ContentReader& read) {
    std::string body;
    bool tooLarge = false;
    const bool whole = read([&](const char* data, std::size_t size) {
      tooLarge = size > parts->options.largestBody - body.size();
      if (!tooLarge) body.append(data, size);
      return !tooLarge;
    });
    if (tooLarge) response.status = 413;
    if (whole) parts->Answer(request, std::move(body), response);
  };
  server.Post(".*", withBody);
  server.Put(".*", withBody);

  const bool bound = options.port == 0 ? (parts_->port = server.bind_to_any_port(options.host)) > 0
                                       : server.bind_to_port(options.host, parts_->port = options.port);
  if (!bound) {
    Log::Error(Format("Port {0} of {1} can't be used.", options.port, options.host));
    return false;
  }
  parts_->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::yield();  // Stop() has no effect before
  return true;
}

void HttpServer::Stop() {
  if (!parts_->thread.joinable()) return;
  parts_->server->stop();
  parts_->thread.join();
}
