// HTTP messages, for requests to other machines, for the server, and for handlers inside the process.
#pragma once

#include "engine/base/ordered_map.h"

using HttpHeaders = OrderedMap<std::string, std::string>;

struct HttpRequest {
  std::string method = "GET";
  std::string address = {};  // sent as given; only characters that HTTP doesn't allow are encoded
  HttpHeaders headers = {};
  std::optional<std::string> body = {};  // empty: none
  std::size_t largestAnswer = 8 << 20;
  double seconds = 0;  // time limit for the answer; 0: none

  // For the handler that answers the request:
  std::string path = {};                            // what follows the mount's prefix, without the query
  OrderedMap<std::string, std::string> query = {};  // decoded
  std::string from = {};                            // the client's IP address; empty inside the process

  std::string Header(std::string_view name) const;  // ignores case; empty if missing
};

struct HttpAnswer {
  int status = 0;  // 0: there was no answer, see `error`
  std::string body = {};
  std::string error = {};
  bool isUntrusted = false;  // there was no answer, because the server's certificate isn't trusted
  HttpHeaders headers = {};
  double delay = 0;  // seconds before the answer of a mounted handler arrives

  std::string Header(std::string_view name) const;
};

using HttpHandler = std::function<HttpAnswer(const HttpRequest&)>;

// Handlers for addresses with certain prefixes. The longest matching prefix is used.
class HttpMounts {
 public:
  void Set(const std::string& prefix, HttpHandler handler);  // an empty handler removes the old one
  bool Covers(const std::string& address) const { return Find(address) != nullptr; }

  // Empty if no handler matches. A handler that throws is logged, and the answer has status 500.
  std::optional<HttpAnswer> Answer(HttpRequest request) const;

 private:
  using Mount = std::pair<const std::string, HttpHandler>;
  const Mount* Find(const std::string& address) const;
  std::map<std::string, HttpHandler> mounts_;
};

namespace Http {

std::string DecodePercent(std::string_view text);
// Encodes all except letters, digits and "-._~": for a part of an address.
std::string EncodePercent(std::string_view text);
// Encodes only what HTTP doesn't allow: for a whole address.
std::string EncodeForbidden(std::string_view text);

}
