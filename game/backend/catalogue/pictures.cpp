/*
 * Finds a sprite by its bare name: the name goes through CheckIconFormat, then the folders are
 * tried in their order and the first one that loads the picture ends the search.
 */
#include "game/backend/catalogue/pictures.h"

#include "engine/storage/picture.h"
#include "game/framework/services/utility_helper.h"

// Each name exists in only one of these folders.
static constexpr std::array kFolders{"Images_Items/", "Images_Killsigns/", "Images_Items/Skins/", "Sprites/"};

std::shared_ptr<Sprite> PictureOf(const std::string& name) {
  if (name.empty()) return nullptr;
  const std::string file = kv_UtilityHelper::CheckIconFormat(name);
  for (const char* folder : kFolders) {
    if (auto picture = Resources::Load<Sprite>(std::string("Textures/GUI/") + folder + file)) return picture;
  }
  return nullptr;
}
