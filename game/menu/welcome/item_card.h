// A card for something that the player has received: an amount of money or a new item.
#pragma once

#include "engine/scene/scene_object.h"

class LocalizationTextUI;
class PreviewIcon;
class RarityView;
class Text;

class ItemCardUnlock : public Component {
 public:
  enum class Type { CurrencyGolds, CurrencyCredits, Weapon, BodyArmor, LegsArmor, Customization };
  struct Card {
    Type type = Type::CurrencyGolds;
    int count = 0;  // amount of money; 0 for an item, which is marked as new
    std::string titleKey{}, previewIcon{}, universe{};
    int rarity = 0;
  };

  Ref<Text> countText;
  Ref<SceneObject> statusGO;
  Ref<LocalizationTextUI> title, universeName;
  Ref<SceneObject> currencyGoldsImage, currencyCreditsImage;
  Ref<PreviewIcon> weaponAndGearImage;
  Ref<::RarityView> rarityView;

  void UpdateView(const Card& card);
};
