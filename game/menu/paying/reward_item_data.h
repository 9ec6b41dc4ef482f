// How a thing is shown that was received or that a pack holds: on the tiles of rewards and in lists of
// contents.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/menu/paying/shop_items_data.h"

class Image;
class LocalizationTextUI;
class RarityView;
class ScrollBar;
class Text;

// Any part may be absent; those that a thing doesn't need are hidden.
class RewardItemData : public Component {
 public:
  Ref<LocalizationTextUI> Title, Description, UniverseName;
  Ref<::Image> Image;
  Ref<::Image> ImageBlueprint, ImageSkin;  // beside it: the thing itself isn't what is given
  Ref<::Image> ImageUniverse;              // of the characters for whom it is
  Ref<::RarityView> RarityView;
  Ref<Text> _count;
  Ref<SceneObject> BlueprintsObj;  // how far its blueprints have come:
  Ref<Text> CurrentCount;          // "9 / 16"
  Ref<ScrollBar> _progress;

  void OnFillItem(const ShopItemsData& data);

 private:
  void ShowBlueprints(const ShopItemsData& data);
};

// What a pack or a product holds, a line for each thing.
std::vector<ItemsTypeCount> ContentsOf(const std::vector<std::string>& itemIds);
CrateOptionItem RewardOf(const ItemsTypeCount& line);                // of a pouch what is in it
CrateOptionItem RewardOfGoods(const std::string& goods, int count);  // "MedKit", "Part", "CS"...
// Names, pictures and rarity from the catalogue. None: it doesn't know the thing.
std::shared_ptr<ShopItemsData> Describe(const CrateOptionItem& reward);
