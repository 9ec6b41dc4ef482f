// An item that the store sells or shows. The tile, the buy button and the popups share it. Only the fields
// that matter for the item are set.
#pragma once

#include "engine/storage/picture.h"
#include "services/backend/records/item_settings.h"

// One kind of item in a pack, and how many there are.
struct ItemsTypeCount {
  std::string itemId, itemType;  // itemType: the item's class in the catalogue, or "Weapon"
  int itemCount = 0;
};

class ShopItemsData {
 public:
  std::string itemID;  // for a skin: the skin's own id
  std::string skinID;  // for a skin: the id of the weapon or armour that it belongs to
  // Decides how the item is bought: "Pack", "Boost", "Crate", "Blueprint" or a class from the catalogue.
  std::string type;
  std::string Tag;         // where it is sold: "BlackMarket", "Pack" or "PopupNotEnoughCurrency"
  std::string marketItem;  // for the black market: its id in the container's list, if that isn't itemID
  std::string itemName, itemDesc, universeName;  // text keys
  int Rarity = 0;

  std::string purchaseId;     // the id of the product that is sold for real money
  PriceTable CurrencyPrices;  // prices by currency: "GD" (Golds) or "CS" (Credits)
  bool isFree = false;        // a pack that doesn't cost real money, even if it has a purchaseId
  bool buyOneTime = true;     // for packs: can only be bought once
  std::string packItemID;     // what one purchase contains: "Part", "WeaponKit", "ArmorKit", "Skin", "CS"...
  int packItemCount = 0;      // how many of packItemID it contains

  int GoldsCount = 0, CreditsCount = 0;
  int AllCount = 0;  // the amount on a currency's tile
  bool NeedBonus = true;
  std::string BonusText = "gold_99_free";  // text key; "None" hides the badge
  BoostTypes boostType = BoostTypes::None;
  std::optional<std::uint32_t> usagePeriod = 0;  // how long a boost lasts, in seconds
  std::shared_ptr<const CrateInitSettings> crateSettings;
  std::vector<ItemsTypeCount> itemsType;  // the contents of a pack

  std::shared_ptr<Sprite> itemSprite, itemBlueprintSprite, itemSkinSprite, universeSprite;
  std::optional<Color> itemSpriteColor;

  bool IsSoldForMoney() const { return !purchaseId.empty() && !isFree; }
  std::optional<std::pair<std::string, std::uint32_t>> Price() const {  // the first price that isn't 0
    for (const auto& [code, amount] : CurrencyPrices) {
      if (amount > 0) return std::pair(code, amount);
    }
    return {};
  }
};
