// What a player chooses from before he plays: regions and rooms.
#pragma once

#include "engine/base/fields.h"
#include "services/rooms/value.h"

enum class Region : std::uint8_t { eu, us, asia, jp, none, au, usw, sa, cae, kr, in, ru, rue };

struct RegionInfo {
  Region region = Region::none;
  int milliseconds = 0;  // of a round trip; 0: not measured, or no answer
};

struct RoomInfo {
  std::string name;
  int players = 0, maximum = 0;
  Properties properties;  // in the lobby's list only those that the room shows there
  FIELDS(RoomInfo, name, players, maximum, properties)
};

struct RoomOptions {
  int maximum = 8;
  Properties properties;
  std::vector<std::string> lobbyKeys;  // the properties that the lobby's list shows
  FIELDS(RoomOptions, maximum, properties, lobbyKeys)
};
