/*
 * Checks that ForFriends replaces a host that means this machine with its network address and
 * leaves the scheme, port and path as they are.
 */
#include "app/server_address.h"

#include <gtest/gtest.h>

namespace {

TEST(ServerAddressTest, FriendsGetTheNetworkAddressOfALocalServer) {
  // Each row holds the text, the own address and the expected result. Case doesn't matter, and a
  // host that merely begins like a local one stays.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"localhost:7700", "192.168.1.5", "192.168.1.5:7700"},
      {"https://LocalHost:7700", "192.168.1.5", "https://192.168.1.5:7700"},
      {"http://127.0.1.1:7700/", "192.168.1.5", "http://192.168.1.5:7700/"},
      {"localhost:7700", "", "localhost:7700"},  // without a network, friends can only play on this machine
      {"localhost.example.org:7700", "192.168.1.5", "localhost.example.org:7700"},
      {"127.example.org:7700", "192.168.1.5", "127.example.org:7700"},
      {"http://example.org:7700/localhost", "192.168.1.5", "http://example.org:7700/localhost"},
  };
  for (const auto& [text, own, expected] : cases) EXPECT_EQ(ForFriends(text, own), expected);
}

}
