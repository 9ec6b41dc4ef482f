// The regions and rooms that a player can choose from.
#pragma once

#include "engine/base/fields.h"
#include "services/rooms/value.h"

enum class Region : std::uint8_t { eu, us, asia, jp, none, au, usw, sa, cae, kr, in, ru, rue };

struct RegionInfo {
  Region region = Region::none;
  int milliseconds = 0;  // round trip; 0 if not measured, or without response
};

struct RoomInfo {
  std::string name;
  int players = 0, maximum = 0;
  Properties properties;  // in the lobby's list, only those in lobbyKeys
  FIELDS(RoomInfo, name, players, maximum, properties)
};

struct RoomOptions {
  int maximum = 8;
  Properties properties;
  std::vector<std::string> lobbyKeys;  // properties shown in the lobby's list
  FIELDS(RoomOptions, maximum, properties, lobbyKeys)
};
