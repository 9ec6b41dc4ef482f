// The universes of characters and their items, from content/Configs/Universes.json.
#pragma once

#include "engine/base/json.h"

struct Universe {
  std::string Name;               // "KESTRUN"
  std::vector<std::string> Tags;  // its items have these tags; their IDs begin with the first one
  bool HasLoadout = false;
  FIELDS(Universe, Name, Tags, HasLoadout)

  std::string Picture() const;  // path of its picture below "Textures/GUI/"
};

const std::vector<Universe>& Universes();
std::vector<Universe> LoadoutUniverses();  // in the same order as a player's loadouts
