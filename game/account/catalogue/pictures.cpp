/*
 * Finds a sprite by bare name: the name's "{0}" is filled in first, then the folders are tried in
 * turn until one has the file.
 */
#include "game/account/catalogue/pictures.h"

#include "engine/base/text.h"
#include "engine/storage/picture.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"

// Each name exists in only one of these folders.
static constexpr std::array kFolders{"Images_Items/", "Images_Killsigns/", "Images_Items/Skins/", "Sprites/"};

static std::string CheckIconFormat(const std::string& iconName) {
  if (iconName.find("{0}") == std::string::npos) return iconName;
  const auto loadout = Own::Loadout();
  const auto look = loadout ? Customization::DeserializeSet(loadout->CustomizationSet) : std::nullopt;
  // With no loadout, or a CustomizationSet that isn't a readable look, the name gets "m".
  return Format(iconName, look && look->IsFemaleGender ? "w" : "m");
}

std::shared_ptr<Sprite> PictureOf(const std::string& name) {
  if (name.empty()) return nullptr;
  const std::string file = CheckIconFormat(name);
  for (const char* folder : kFolders) {
    if (auto picture = Resources::Load<Sprite>(std::string("Textures/GUI/") + folder + file)) return picture;
  }
  return nullptr;
}
