/*
 * Turns item ids into rewards and rewards into filled widgets. ContentsOf counts a pack's ids,
 * RewardOf or RewardOfGoods makes a reward of each kind, Describe looks the reward up in the
 * catalogue and fills a ShopItemsData, and OnFillItem writes that into whichever widgets are set.
 * Describe leaves fields empty where they don't apply, and OnFillItem relies on this: the
 * blueprint and skin pictures also tell it what kind of item it has.
 */
#include "game/menu/parts/reward_item_data.h"

#include "engine/ui/image.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/catalogue/universes.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/item_widgets.h"

using enum CratesSlotTypes;

namespace {

// Used when a skin's own picture can't be found, because OnFillItem recognizes a skin by its
// itemSkinSprite.
constexpr const char* kNoSkinPicture = "image_skin_empty";

// May be null for an unknown id, so callers check the result.
const CatalogItem* FromCatalogue(const std::string& itemId) {
  return Own::Store().GetItemFromCatalog(itemId);
}

// Golds, Credits, kits and parts have their own items in the catalogue, which are shown regardless of the
// reward's id.
std::string ShownItem(const CrateOptionItem& reward) {
  switch (reward.ItemType) {
    case Golds:
      return "item_gold";
    case Credits:
      return "item_credits";
    case ArmorKit:
      return "armor_kits";
    case WeaponKit:
      return "weapon_kits";
    case Part:
      return "parts";
    default:
      return reward.ItemID;
  }
}

bool IsBlueprint(CratesSlotTypes type) {
  return type == Blueprint || type == ArmorBlueprint || type == WeaponBlueprint;
}
bool IsSkin(CratesSlotTypes type) {
  return type == Skin || type == ArmorSkin || type == WeaponSkin;
}

// For these items, the count is shown even if it is 1.
bool IsStocked(const std::string& type) {
  return type == "Consumable" || type == "WeaponKits" || type == "ArmorKits" || type == "Parts";
}

// The text key of the universe's name, such as "ip_title_kestrun". Empty if there is no loadout for this
// universe, since other universes then use its items.
std::string UniverseKey(const CatalogItem& item) {
  const std::string universe = PlayFabStore::GetUniverseName(item.Tags);
  const auto all = LoadoutUniverses();
  // Compares the name exactly as it comes from the tags; only the text key is in lower case.
  const bool isForIt = std::ranges::find(all, universe, &Universe::Name) != all.end();
  return isForIt ? "ip_title_" + ToLower(universe) : "";
}

std::string UniversePicture(const CatalogItem& item) {
  return "image_universe_" + ToLower(PlayFabStore::GetUniverseName(item.Tags));
}

// An empty key hides the widget, so a tile that is filled again doesn't keep the previous item's
// text.
void ShowKey(const Ref<LocalizationTextUI>& text, const std::string& key) {
  if (!text) return;
  text->Owner().SetActive(!key.empty());
  text->SetLocalizationKey(key);
}
void ShowSprite(const Ref<Image>& image, const std::shared_ptr<Sprite>& sprite) {
  if (!image) return;
  image->Owner().SetActive(bool(sprite));
  image->sprite = sprite;
}

}

// Keeps the order in which the ids first appear: "a", "b", "a" gives a line for "a" with 2 and
// then one for "b" with 1. An id that the catalogue doesn't have still gets a line, with an empty
// type.
std::vector<ItemsTypeCount> ContentsOf(const std::vector<std::string>& itemIds) {
  std::vector<ItemsTypeCount> lines;
  for (const std::string& id : itemIds) {
    const CatalogItem* item = FromCatalogue(id);
    const bool isWeapon = item && item->HasTag("Weapon");
    const std::string type = isWeapon ? "Weapon" : item ? item->ItemClass : "";
    const auto same =
        std::find_if(lines.begin(), lines.end(), [&](const auto& line) { return line.itemId == id; });
    if (same != lines.end()) {
      // Items of class "Null" never get a line, so they can't be found here and are dropped at
      // each occurrence.
      ++same->itemCount;
    } else if (type != "Null") {
      lines.push_back({id, type, 1});
    }
  }
  return lines;
}

// Two units of a bundle that holds 5 medikits become one reward of 10 medikits. For a skin, the
// line's id is the skin's own, so the wallet supplies the id of the item that it belongs to.
CrateOptionItem RewardOf(const ItemsTypeCount& line) {
  const auto& [id, type, count] = line;
  if (type == "Skin") return {Own::Wallet().GetItemIdBySkinId(id), id, Skin, count};
  if (const auto pouch = FindItem<ConsumableInitSettings>(id); pouch && pouch->packItemCount > 0)
    return RewardOfGoods(pouch->packItemID, count * pouch->packItemCount);
  // Other classes become None, which loses nothing that Describe needs: ShownItem then falls back
  // to the reward's id.
  return {id, "",
          type == "Golds"     ? Golds
          : type == "Credits" ? Credits
          : type == "Weapon"  ? Weapon
                              : None,
          count};
}

CrateOptionItem RewardOfGoods(const std::string& goods, int count) {
  // Currencies are compared first because their codes differ from the names of the slot types.
  // Goods that match no slot type become None but keep their id.
  const auto type = goods == PlayerCurrencyType::Golds     ? Golds
                    : goods == PlayerCurrencyType::Credits ? Credits
                                                           : EnumFrom<CratesSlotTypes>(goods).value_or(None);
  return {goods, "", type, count};
}

std::shared_ptr<ShopItemsData> Describe(const CrateOptionItem& reward) {
  const CatalogItem* item = FromCatalogue(ShownItem(reward));
  const CatalogItem* skin = IsSkin(reward.ItemType) ? FromCatalogue(reward.SkinID) : nullptr;
  // A skin can be described without its item, and an item without its skin; only if both are
  // missing is there nothing to show.
  if (!item && !skin) return nullptr;
  auto data = std::make_shared<ShopItemsData>();
  data->itemID = reward.ItemID;
  data->packItemCount = reward.ItemCount;
  // The skin's class takes precedence over that of the item it belongs to. The check above ensures
  // that one of the two pointers isn't null.
  data->type = reward.ItemType == Weapon ? "Weapon" : (skin ? skin : item)->ItemClass;
  if (item) {
    const auto look =
        ReadJson<BlueprintInitSettings>(item->CustomData, item->ItemId).value_or(BlueprintInitSettings());
    data->itemName = item->DisplayName;
    data->itemDesc = item->Description;
    data->universeName = UniverseKey(*item);
    // Must come before the kill sign replaces universeName, since that key would otherwise bring
    // up an emblem for an item without a universe.
    if (!data->universeName.empty()) data->universeSprite = PictureOf(UniversePicture(*item));
    // Says that it is a kill sign, since a name such as "Bomb" is misleading.
    if (data->type == "Killsign") data->universeName = "profile_signs";
    data->Rarity = look.Rarity;
    data->itemSprite = PictureOf(look.PreviewIcon);
    if (look.ColorArr) data->itemSpriteColor = look.Color();
  }
  if (skin) {
    const auto look = ReadJson<SkinDataItem>(skin->CustomData, skin->ItemId).value_or(SkinDataItem());
    // The skin's name becomes the title and the item's name moves to the description: with item
    // "Rifle" and skin "Red", itemName is "Red" and itemDesc is "Rifle". The item's own
    // description is discarded.
    data->itemDesc = std::exchange(data->itemName, skin->DisplayName);
    data->itemSkinSprite = PictureOf(look.PreviewIcon);
    if (!data->itemSkinSprite) data->itemSkinSprite = PictureOf(kNoSkinPicture);
  }
  if (IsBlueprint(reward.ItemType)) {
    // Replaces the catalogue's class, so that IsStocked doesn't apply to blueprints; OnFillItem
    // writes their count with a plus sign instead.
    data->type = "Blueprints";
    data->itemBlueprintSprite = PictureOf("image_blueprint");
  }
  return data;
}

void RewardItemData::OnFillItem(const ShopItemsData& data) {
  ShowKey(Title, data.itemName);
  ShowKey(Description, data.itemDesc);
  // Without a Description widget, the name of the skin's item would be lost, so the title gets
  // both names. This must follow ShowKey, which sets the title to the skin's name alone.
  if (data.itemSkinSprite && Title && !Description) NameBoth(*Title, data.itemDesc, data.itemName);
  ShowKey(UniverseName, data.universeName);
  ShowSprite(Image, data.itemSprite);
  // White resets the tint that an earlier item may have left on the same tile.
  if (Image) Image->tint = data.itemSpriteColor.value_or(Color::White);
  ShowSprite(ImageBlueprint, data.itemBlueprintSprite);
  ShowSprite(ImageSkin, data.itemSkinSprite);
  ShowSprite(ImageUniverse, data.universeSprite);
  if (RarityView) RarityView->UpdateView(data.Rarity);
  ShowBlueprints(data);
  if (!_count) return;
  const std::string count = ToText(data.packItemCount);
  const bool isCounted = data.packItemCount > 1 || IsStocked(data.type);
  // Three blueprints show "+3", a single consumable shows "1", and a single weapon shows nothing.
  _count->text = data.itemBlueprintSprite ? "+" + count : isCounted ? count : "";
}

void RewardItemData::ShowBlueprints(const ShopItemsData& data) {
  if (!BlueprintsObj) return;
  // Anything but a blueprint yields no count, which hides the whole group below.
  const auto count =
      data.itemBlueprintSprite ? Own::Wallet().GetBlueprintCountById(data.itemID) : std::nullopt;
  BlueprintsObj->SetActive(count.has_value());
  if (!count) return;
  const auto [owned, needed] = *count;
  CurrentCount->text = Format("{0} / {1}", owned, needed);
  // With 9 of 16, the bar is at 0.5625. It stays full if the player owns more than needed, and max
  // prevents a division by zero.
  _progress->SetSize(Clamp01(static_cast<float>(owned) / static_cast<float>(std::max(needed, 1))));
}
