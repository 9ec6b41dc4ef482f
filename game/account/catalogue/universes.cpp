/*
 * Reads the universes once and gives out the shared list or a filtered copy.
 */
#include "game/account/catalogue/universes.h"

#include "engine/base/text.h"
#include "engine/storage/json_kind.h"

std::string Universe::Picture() const {
  return "Images_Items/image_universe_" + ToLower(Name);
}

const std::vector<Universe>& Universes() {
  // If reading yields nothing, the empty list stays for the rest of the run.
  static const auto universes =
      Resources::ReadFile<std::vector<Universe>>("Configs/Universes").value_or(std::vector<Universe>());
  return universes;
}

std::vector<Universe> LoadoutUniverses() {
  auto universes = Universes();
  std::erase_if(universes, [](const Universe& universe) { return !universe.HasLoadout; });
  return universes;
}
