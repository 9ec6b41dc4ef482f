#include "engine/net/http_connection.h"

#include <sys/socket.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "engine/net/http_library.h"
#include "engine/storage/crypto.h"
#include "engine/time/main_thread.h"

namespace {

// Newer versions of the library have a separate error for a certificate that belongs to another host.
template <class Error>
bool IsUntrusted(Error error) {
  if constexpr (requires { Error::SSLServerHostnameVerification; }) {
    if (error == Error::SSLServerHostnameVerification) return true;
  }
  return error == Error::SSLServerVerification;
}

constexpr time_t kNoLimit = 1'000'000;  // seconds; the library converts them to milliseconds in an int

void PrepareOnce() {
  static std::once_flag once;
  std::call_once(once, [] {
    std::signal(SIGPIPE, SIG_IGN);  // writing to a closed connection mustn't end the program
    Crypto::StayUsableAtExit();     // the program doesn't wait for requests when it ends
  });
}

}

struct HttpConnection::Client : httplib::Client {
  using httplib::Client::Client;
};

HttpConnection::HttpConnection(std::string origin) : origin_(std::move(origin)) {
  PrepareOnce();
}

HttpConnection::~HttpConnection() {
  if (socket_ >= 0) close(socket_);
}

void HttpConnection::Send(HttpRequest request, std::string target, std::function<void(HttpAnswer)> then) {
  std::thread([self = shared_from_this(), request = std::move(request), target = std::move(target),
               then = std::move(then)]() mutable {
    HttpAnswer answer;
    try {
      answer = self->Exchange(request, target);
    } catch (const std::exception& problem) {  // such as a port that isn't a number
      answer.error = std::string("The request can't be made: ") + problem.what();
    }
    // This thread may hold the last reference. The connection is then destroyed here, not on the main thread.
    MainThread::Post(
        [answer = std::move(answer), then = std::move(then)]() mutable { then(std::move(answer)); });
  }).detach();
}

void HttpConnection::Stop() {
  stopped_ = true;
  const std::lock_guard lock(mutex_);
  if (socket_ >= 0) shutdown(socket_, SHUT_RDWR);
}

void HttpConnection::WhenSocketMade(int socket) {
  const std::lock_guard lock(mutex_);
  if (socket_ >= 0) close(socket_);
  socket_ = dup(socket);
  if (stopped_) client_->set_read_timeout(0);  // stopped while the host's name was being resolved
}

void HttpConnection::MakeClient() {
  client_ = std::make_unique<Client>(origin_);
  if (!client_->is_valid()) throw std::invalid_argument("its address is malformed");
  client_->set_keep_alive(true);
  client_->set_tcp_nodelay(true);
  client_->set_url_encode(false);
  // Our server only listens on IPv4. If its name also has an IPv6 address, packets to that are often lost,
  // and the request would hang.
  client_->set_address_family(AF_INET);
  client_->set_connection_timeout(kNoLimit);
  client_->set_read_timeout(kNoLimit);
  client_->set_write_timeout(kNoLimit);
  client_->set_socket_options([this](int socket) { WhenSocketMade(socket); });
}

HttpAnswer HttpConnection::Exchange(const HttpRequest& request, const std::string& target) {
  if (!client_) MakeClient();
  HttpAnswer answer;
  bool tooLarge = false;
  httplib::Request sent;
  sent.method = request.method;
  sent.path = target;
  sent.body = request.body.value_or("");
  for (const auto& [name, value] : request.headers) sent.headers.emplace(name, value);
  sent.content_receiver = [&](const char* data, std::size_t size, std::uint64_t, std::uint64_t) {
    tooLarge = size > request.largestAnswer - answer.body.size();
    if (!tooLarge) answer.body.append(data, size);
    return !tooLarge && !stopped_;
  };

  httplib::Response received;
  httplib::Error error = httplib::Error::Success;
  bool isAnswered = client_->send(sent, received, error);
  // The server closed the idle connection just now without reading the request, so it is safe to send it
  // again.
  if (error == httplib::Error::Write && !stopped_) isAnswered = client_->send(sent, received, error);
  if (!isAnswered) {
    if (tooLarge) return {.error = "The answer is too large"};
    return {.error = httplib::to_string(error), .isUntrusted = IsUntrusted(error)};
  }
  answer.status = received.status;
  for (const auto& [name, value] : received.headers) answer.headers[name] = value;
  return answer;
}
