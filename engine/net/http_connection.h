// A connection to one server. It handles one request at a time, on a separate thread.
#pragma once

#include "engine/net/http_message.h"

class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
 public:
  explicit HttpConnection(std::string origin);  // such as "https://example.org:8080"
  ~HttpConnection();

  const std::string& Origin() const { return origin_; }

  // Sends the request to this path and query. `then` is called with the answer, on the main thread.
  void Send(HttpRequest request, std::string target, std::function<void(HttpAnswer)> then);

  // Aborts the current request without waiting. The connection can't be used again.
  void Stop();

 private:
  struct Client;
  void MakeClient();
  HttpAnswer Exchange(const HttpRequest& request, const std::string& target);
  void WhenSocketMade(int socket);

  std::string origin_;
  std::unique_ptr<Client> client_;
  std::mutex mutex_;
  int socket_ = -1;  // a duplicate, so that Stop() never affects another socket that has got the same number
  std::atomic<bool> stopped_ = false;
};
