// The address of the game's server, as players write it: "host:port", optionally with http:// or https:// in
// front.
#pragma once

#include <optional>
#include <string>

struct ServerAddress {
  std::string host;
  int port = 0;
};
std::optional<ServerAddress> ReadServerAddress(std::string_view text);  // empty if it is invalid

// The address to give to friends. If the server is on this machine, this uses the machine's own address in
// the network. Without one, the text stays as it is, and only games on this machine can join.
std::string ForFriends(const std::string& text, const std::string& ownAddress);
