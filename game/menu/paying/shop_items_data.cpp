/*
 * Finds the picture of something the store shows, by its name, in the resource folders. Weapons
 * and killsigns have a fixed folder; other names are tried in one folder after another.
 */
#include "game/menu/paying/shop_items_data.h"

#include "game/framework/services/utility_helper.h"

namespace {

constexpr const char* kItems = "Textures/GUI/Images_Items/";
constexpr const char* kKillsigns = "Textures/GUI/Images_Killsigns/";
const std::array kFolders{kItems,
                          "Textures/GUI/Images_Items/Customization/",
                          "Textures/GUI/Images_Items/Skins/",
                          "Textures/GUI/Images_Items/Features/",
                          kKillsigns,
                          "Textures/GUI/Images_Maps/",
                          "Textures/GUI/Images_Promo/",
                          "Textures/GUI/Images_Store/",
                          "Textures/GUI/Images_Store/Currency/",
                          "Textures/GUI/Images_Store/Crates/",
                          "Textures/GUI/Images_Store/Packs/",
                          "Textures/GUI/Sprites/"};

}

std::shared_ptr<Sprite> ShopItemsData::GetSprite(const std::string& name) const {
  // Weapon names skip the check for an empty name and CheckIconFormat, so they must already match
  // the resource's name.
  if (isWeapon) return Resources::Load<Sprite>(kItems + name);
  if (name.empty()) {
    Log::Warning("BlackMarketController.GetIcon() icon can not be null");
    return nullptr;
  }
  const std::string file = kv_UtilityHelper::CheckIconFormat(name);
  if (file.find("killsign") != file.npos) return Resources::Load<Sprite>(kKillsigns + file);
  // The first folder that has the picture wins, so the order of kFolders matters if a name occurs
  // in several.
  for (const char* folder : kFolders) {
    if (auto sprite = Resources::Load<Sprite>(folder + file)) return sprite;
  }
  return nullptr;
}
