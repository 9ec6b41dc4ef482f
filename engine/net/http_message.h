// What travels over HTTP: the same records for the client, the server and what is answered inside the
// process.
#pragma once

#include "engine/base/ordered_map.h"

using HttpHeaders = OrderedMap<std::string, std::string>;

struct HttpRequest {
  std::string method = "GET";
  std::string address = {};  // sent as built; only blanks and control bytes are encoded
  HttpHeaders headers = {};
  std::optional<std::string> body = {};  // none: a request without one
  std::size_t largestAnswer = 8 << 20;
  double seconds = 0;  // how long the answer may take; 0: without limit

  // For the one who answers:
  std::string path = {};                            // what follows the mount's prefix, without the query
  OrderedMap<std::string, std::string> query = {};  // decoded
  std::string from = {};                            // the other machine's address; empty inside the process

  std::string Header(std::string_view name) const;  // whatever its case; empty when missing
};

struct HttpAnswer {
  int status = 0;  // 0: there was no answer, and the error text says why
  std::string body = {};
  std::string error = {};
  bool isUntrusted = false;  // there was none, since this computer doesn't trust the other one's certificate
  HttpHeaders headers = {};
  double delay = 0;  // seconds that a mounted answer lets the caller wait

  std::string Header(std::string_view name) const;
};

using HttpHandler = std::function<HttpAnswer(const HttpRequest&)>;

// Handlers by the beginning of the addresses that they answer; the longest beginning counts.
class HttpMounts {
 public:
  void Set(const std::string& prefix, HttpHandler handler);  // an empty handler takes the old one away
  bool Covers(const std::string& address) const { return Find(address) != nullptr; }

  // None without a handler; one that throws is logged and answers 500.
  std::optional<HttpAnswer> Answer(HttpRequest request) const;

 private:
  using Mount = std::pair<const std::string, HttpHandler>;
  const Mount* Find(const std::string& address) const;
  std::map<std::string, HttpHandler> mounts_;
};

namespace Http {

std::string DecodePercent(std::string_view text);
std::string EncodePercent(std::string_view text);    // all but letters, digits and "-._~": for one part
std::string EncodeForbidden(std::string_view text);  // only what HTTP can't carry: for a whole address

}
