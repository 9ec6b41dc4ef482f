// The universes that characters and their things come from: content/Configs/Universes.json.
#pragma once

#include "engine/base/json.h"

struct Universe {
  std::string Name;               // "KESTRUN"
  std::vector<std::string> Tags;  // of the catalogue's items; the first one begins their ids, too
  bool HasLoadout = false;
  FIELDS(Universe, Name, Tags, HasLoadout)

  std::string Picture() const;  // below "Textures/GUI/"
};

const std::vector<Universe>& Universes();
std::vector<Universe> LoadoutUniverses();  // a player's loadouts have the same order
