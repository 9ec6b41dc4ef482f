// An HTTP server for the programs that host services for other machines. A few threads serve many
// connections; a slow or silent client blocks only its own connection.
#pragma once

#include "engine/net/http_message.h"

struct HttpServerOptions {
  std::string host = "0.0.0.0";
  int port = 0;                                    // 0: any free port
  std::string certificateFile = {}, keyFile = {};  // PEM; both or none. If set, the server only accepts HTTPS
  std::size_t largestBody = 1 << 20;               // larger requests are refused with status 413
  int idleSeconds = 15;                            // before a silent connection is closed
  int requestSeconds = 20;         // for a whole request to arrive, including any silence before it
  int answerSeconds = 60;          // for the client to receive the answer
  int connections = 8192;          // at the same time; when they run short, silent ones are closed first
  int connectionsOfAddress = 256;  // from one IP address, which several players may share
  int threads = 64;                // for the handlers, which mostly wait for the disk

  // Called as soon as the head of a request has arrived. This happens on the thread that serves all
  // connections, so it mustn't block. Returning an answer refuses the request, and its body is discarded.
  std::function<std::optional<HttpAnswer>(const HttpRequest& head)> refuse = {};
};

class HttpServer {
 public:
  explicit HttpServer(HttpServerOptions options);
  ~HttpServer();

  // Answers all paths that begin with the prefix. Handlers run on the server's threads, several at a time.
  // One that throws is logged and answered with status 500. Call this before Start().
  void Mount(const std::string& prefix, HttpHandler handler);

  bool Start();  // logs an error and returns false if the port or the certificate can't be used
  void Stop();   // returns when the last handler has finished
  int Port() const;

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};
