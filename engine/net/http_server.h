// An HTTP server for the programs that host services for other machines. Few threads serve many connections;
// who is slow or says nothing costs only his own one.
#pragma once

#include "engine/net/http_message.h"

struct HttpServerOptions {
  std::string host = "0.0.0.0";
  int port = 0;                                    // 0: any free one
  std::string certificateFile = {}, keyFile = {};  // PEM; both or none. With them it speaks HTTPS alone
  std::size_t largestBody = 1 << 20;               // a larger one is refused with 413
  int idleSeconds = 15;                            // until a silent connection is closed
  int requestSeconds = 20;         // for a whole request to arrive, silence before it included
  int answerSeconds = 60;          // for the other side to take the answer
  int connections = 8192;          // at once; when few are left, who has been silent longest goes
  int connectionsOfAddress = 256;  // players may share an address
  int threads = 64;                // that run the handlers; most wait for the disk

  // Asked as soon as a request's head is here, on the thread that serves all connections: it never waits. An
  // answer refuses the request, and its body isn't kept.
  std::function<std::optional<HttpAnswer>(const HttpRequest& head)> refuse = {};
};

class HttpServer {
 public:
  explicit HttpServer(HttpServerOptions options);
  ~HttpServer();

  // Answers the paths that begin with the prefix. Handlers run on the server's threads, several at a time;
  // one that throws is logged and answered with 500. Mount before starting.
  void Mount(const std::string& prefix, HttpHandler handler);

  bool Start();  // false and an error line when the port or the certificate can't be used
  void Stop();   // returns when the last handler has
  int Port() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};
