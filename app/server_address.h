// The address of the game's server, as a player writes it: "host:port", "http://host:port" or with https.
#pragma once

#include <optional>
#include <string>

struct ServerAddress {
  std::string host;
  int port = 0;
};
std::optional<ServerAddress> ReadServerAddress(std::string_view text);  // none: it isn't one

// The same for friends. They reach a server on this machine under the machine's own address in the network;
// without one only games beside it can join, and the text stays.
std::string ForFriends(const std::string& text, const std::string& ownAddress);
