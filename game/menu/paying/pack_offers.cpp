/*
 * Copies catalogue packs into the records that the popup and the store's pages display. The
 * featured list is itself a pack whose items are the ids of other packs. Its order is kept, so it
 * also decides which pack ShowPackWith picks when several contain the item.
 */
#include "game/menu/paying/pack_offers.h"

#include "game/account/catalogue/find_item.h"
#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/paying/pack_info.h"

std::shared_ptr<ShopItemsData> OfferOf(const PackInitSettings& pack) {
  auto offer = std::make_shared<ShopItemsData>();
  offer->itemID = offer->purchaseId = pack.ItemId;
  offer->itemName = pack.DisplayName;
  offer->itemDesc = pack.Description;
  offer->itemSprite = PictureOf(pack.PreviewIcon);
  offer->type = offer->Tag = "Pack";
  offer->CurrencyPrices = pack.VirtualCurrencyPrices;
  offer->isFree = pack.IsFree;
  offer->buyOneTime = pack.BuyOneTime;
  offer->GoldsCount = pack.GoldsCount;
  offer->CreditsCount = pack.CreditsCount;
  offer->itemsType = ContentsOf(pack.Items);
  // ContentsOf sees nothing but item ids, so the amounts of currency come from the pack: with a
  // GoldsCount of 500, the "item_gold" line shows 500.
  for (ItemsTypeCount& line : offer->itemsType) {
    if (line.itemId == "item_gold") line.itemCount = pack.GoldsCount;
    if (line.itemId == "item_credits") line.itemCount = pack.CreditsCount;
  }
  return offer;
}

const PackInitSettings* FindPack(const std::string& id) {
  return FindItem<PackInitSettings>(id).get();
}

std::vector<std::shared_ptr<ShopItemsData>> FeaturedPacks() {
  std::vector<std::shared_ptr<ShopItemsData>> offers;
  const PackInitSettings* featured = FindPack("MainMenuPack");
  if (!featured) return offers;
  for (const std::string& id : featured->Items) {
    const PackInitSettings* pack = FindPack(id);
    // Skips ids that the catalogue doesn't have. Ownership is looked up by the pack's own id, not
    // by its contents.
    if (pack && !(pack->BuyOneTime && Own::Store().HasItemInInventoty(id))) offers.push_back(OfferOf(*pack));
  }
  return offers;
}

void ShowPackWith(const std::string& itemId) {
  for (const auto& offer : FeaturedPacks()) {
    if (std::ranges::find(offer->itemsType, itemId, &ItemsTypeCount::itemId) == offer->itemsType.end())
      continue;
    ShowPopup<PopupPackInfoView>([&](PopupPackInfoView& popup) { popup.ShopItemsData = offer; });
    return;
  }
}
