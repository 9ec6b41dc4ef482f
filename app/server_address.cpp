/*
 * Splits a typed address into host and port, and swaps the host for one that other machines can
 * reach. Both functions skip the scheme with StartOfHost(), so they agree on where the host
 * begins.
 */
#include "app/server_address.h"

#include "engine/base/text.h"

namespace {

std::size_t StartOfHost(std::string_view text) {
  const auto scheme = text.find("://");
  return scheme == text.npos ? 0 : scheme + 3;
}

// Includes addresses such as 127.0.1.1, which some systems assign to the machine's own name.
bool IsThisMachine(const std::string& host) {
  return ToLower(host) == "localhost" ||
         (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}

}

std::optional<ServerAddress> ReadServerAddress(std::string_view text) {
  text.remove_prefix(StartOfHost(text));
  text = text.substr(0, text.find('/'));
  const auto colon = text.find(':');
  if (colon == 0 || colon == text.npos) return {};
  const auto port = ToInt(text.substr(colon + 1));
  if (!port || *port < 1 || *port > 65535) return {};
  return ServerAddress{std::string(text.substr(0, colon)), *port};
}

std::string ForFriends(const std::string& text, const std::string& ownAddress) {
  const auto server = ReadServerAddress(text);
  if (!server || !IsThisMachine(server->host) || ownAddress.empty()) return text;
  return std::string(text).replace(StartOfHost(text), server->host.size(), ownAddress);
}
