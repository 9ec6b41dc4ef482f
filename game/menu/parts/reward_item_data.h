// Shows an item that the player has received or that a pack contains. Used on the tiles of rewards and in
// lists of contents.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/parts/shop_items_data.h"

class Image;
class LocalizationTextUI;
class RarityView;
class ScrollBar;
class Text;

// All widgets are optional. Those that an item doesn't need are hidden.
class RewardItemData : public Component {
 public:
  Ref<LocalizationTextUI> Title, Description, UniverseName;
  Ref<::Image> Image;
  // Shown beside Image if the reward is a blueprint or a skin for that item.
  Ref<::Image> ImageBlueprint, ImageSkin;
  Ref<::Image> ImageUniverse;  // the emblem of the item's universe
  Ref<::RarityView> RarityView;
  Ref<Text> _count;
  Ref<SceneObject> BlueprintsObj;  // contains the next two, which show how many blueprints the player has
  Ref<Text> CurrentCount;          // "9 / 16"
  Ref<ScrollBar> _progress;

  void OnFillItem(const ShopItemsData& data);

 private:
  void ShowBlueprints(const ShopItemsData& data);
};

// The contents of a pack or product, with one line for each item and its count.
std::vector<ItemsTypeCount> ContentsOf(const std::vector<std::string>& itemIds);
// For a bundle such as a pack of medikits, returns its contents.
CrateOptionItem RewardOf(const ItemsTypeCount& line);
// `goods` is, for example, "MedKit", "Part" or "CS".
CrateOptionItem RewardOfGoods(const std::string& goods, int count);
// Gets the item's names, pictures and rarity from the catalogue. Returns null if that doesn't have it.
std::shared_ptr<ShopItemsData> Describe(const CrateOptionItem& reward);
