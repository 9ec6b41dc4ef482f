/*
 * Fills small item widgets with a picture, a rarity effect or a strength number. Pictures that are
 * not of weapons are found by their name alone: it decides the folder, with a second folder to
 * fall back on. The widgets share no state, and each UpdateView() works from its arguments and the
 * linked objects.
 */
#include "game/menu/parts/item_widgets.h"

#include "engine/base/text.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/backend/catalogue/weapon_factory.h"
#include "game/framework/services/utility_helper.h"

namespace {

// "image_skin_a" leads to "Textures/GUI/Images_Items/Skins/". "killsign" may stand anywhere in the
// name, while the other two must begin it.
std::string FolderOf(const std::string& name) {
  std::string folder = "Textures/GUI/";
  folder += name.find("killsign") != std::string::npos ? "Images_Killsigns/" : "Images_Items/";
  if (name.starts_with("image_skin")) folder += "Skins/";
  if (name.starts_with("image_feature")) folder += "Features/";
  return folder;
}

}

void PreviewIcon::UpdateView(const std::string& icon, bool weapon) {
  auto& sprite = With<Image>(Owner()).sprite;
  if (weapon) {
    // Assigned unchecked, so an empty result replaces the old picture.
    sprite = WeaponFactory::GetPreviewGunSprite(icon);
    return;
  }
  if (icon.empty()) {
    Log::Warning("PreviewIcon.UpdateView() icon can not be null");
    return;
  }
  // The folder is chosen from the corrected name, not from the icon as passed.
  const std::string name = kv_UtilityHelper::CheckIconFormat(icon), folder = FolderOf(name);
  auto found = Resources::Load<Sprite>(folder + name);
  // The second try goes below the folder already chosen, for instance
  // "Images_Items/Skins/Customization/".
  if (!found) found = Resources::Load<Sprite>(folder + "Customization/" + name);
  if (found) sprite = found;
}

void RarityView::UpdateView(int current) {
  // A rarity outside the list, such as -1, switches all effects off.
  for (int i = 0; i < std::ssize(rarityFXes); ++i) rarityFXes[i]->SetActive(i == current);
}

void ItemRatioView::UpdateView(int current, int indication, bool locked) {
  // Just the text of the visible state is written below; the other keeps its old number. An
  // indication of 0 hides both arrows.
  lockedState->SetActive(locked);
  unlockedState->SetActive(!locked);
  (locked ? lockedRatioText : unlockedRatioText)->text = ToText(current);
  moreIndicator->SetActive(indication > 0);
  lessIndicator->SetActive(indication < 0);
}
