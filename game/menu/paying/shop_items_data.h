// One thing that the store offers or shows. Whoever makes it fills what he knows; tile, buy button and popups
// share it.
#pragma once

#include "engine/storage/picture.h"
#include "services/backend/records/item_settings.h"

// A line of what a pack holds.
struct ItemsTypeCount {
  std::string itemId, itemType;  // a class of the catalogue, or "Weapon"
  int itemCount = 0;
};

class ShopItemsData {
 public:
  std::string itemID;  // of a skin: the skin's
  std::string skinID;  // of a skin: the weapon or armour that wears it
  std::string type;    // "Pack", "Boost", "Crate", "Blueprint", a class of the catalogue: how it is bought
  std::string Tag;     // where it is offered: "BlackMarket", "Pack", "PopupNotEnoughCurrency"
  std::string marketItem;  // of the black market: what its container calls it, when that isn't itemID
  std::string itemName, itemDesc, universeName;  // keys of texts
  int Rarity = 0;

  std::string purchaseId;     // of a product for real money
  PriceTable CurrencyPrices;  // "GD" or "CS"
  bool isFree = false;        // a pack that costs no real money, whatever its purchaseId
  bool buyOneTime = true;     // a pack
  std::string packItemID;     // what one purchase gives: "Part", "WeaponKit", "ArmorKit", "Skin", "CS"...
  int packItemCount = 0;      // and how much of it

  int GoldsCount = 0, CreditsCount = 0;
  int AllCount = 0;  // what the tile of a currency shows
  bool NeedBonus = true;
  std::string BonusText = "gold_99_free";  // a text's key; "None": no badge
  BoostTypes boostType = BoostTypes::None;
  std::optional<std::uint32_t> usagePeriod = 0;  // of a boost, seconds
  std::shared_ptr<const CrateInitSettings> crateSettings;
  std::vector<ItemsTypeCount> itemsType;  // of a pack

  std::shared_ptr<Sprite> itemSprite, itemBlueprintSprite, itemSkinSprite, universeSprite;
  std::optional<Color> itemSpriteColor;

  bool IsSoldForMoney() const { return !purchaseId.empty() && !isFree; }
  std::optional<std::pair<std::string, std::uint32_t>> Price() const {  // the first that isn't 0
    for (const auto& [code, amount] : CurrencyPrices) {
      if (amount > 0) return std::pair(code, amount);
    }
    return {};
  }
};
