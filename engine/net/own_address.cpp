#include "engine/net/own_address.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

// Returns the address from which this machine would contact any other one. Nothing is sent.
std::string OwnAddress() {
  sockaddr_in place{};
  place.sin_family = AF_INET;
  place.sin_port = htons(9);
  inet_pton(AF_INET, "192.0.2.1", &place.sin_addr);  // reserved for examples, so nobody has it
  const int way = socket(AF_INET, SOCK_DGRAM, 0);
  auto* address = reinterpret_cast<sockaddr*>(&place);
  socklen_t size = sizeof place;
  std::array<char, INET_ADDRSTRLEN> text{};
  if (connect(way, address, size) == 0 && getsockname(way, address, &size) == 0)
    inet_ntop(AF_INET, &place.sin_addr, text.data(), text.size());
  close(way);
  return text.data();
}
