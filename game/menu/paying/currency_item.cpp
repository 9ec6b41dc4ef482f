/*
 * Fills a tile from a store product: it builds the item that the button sells, draws the amounts,
 * picture and bonus badge, and hands the item to the BuyController. The popup's tiles look the
 * same as the shop's; only the tag and the reported amounts differ.
 */
#include "game/menu/paying/currency_item.h"

#include "game/account/catalogue/pictures.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"

namespace {

// The key of the text that says how much more a bundle contains for its price; empty if it has none.
std::string BonusOf(const std::string& productId) {
  const CatalogItem* item = Own::Store().GetItemFromCatalog(productId);
  if (!item || item->CustomData.empty()) return "";
  const auto bonus =
      ReadJson<CurrenciesInitSettings>(item->CustomData, productId).value_or(CurrenciesInitSettings());
  return bonus.NeedBonus && bonus.BonusText != "None" ? bonus.BonusText : "";
}

// A product has -1 for the currency that it doesn't contain, which hides that text.
void ShowAmount(const Ref<Text>& text, int amount) {
  text->Owner().SetActive(amount > 0);
  text->text = ToText(amount);
}

}

void CurrencyItem::OnFillItem(const InAppPurchase& product, bool isInPopup) {
  auto item = std::make_shared<ShopItemsData>();
  item->type = "Consumable";
  item->purchaseId = product.ProductID;
  item->itemName = product.TitleLocalizationKey;
  item->itemSprite = PictureOf(product.StoreSpriteName);
  item->Tag = isInPopup ? "PopupNotEnoughCurrency" : "";
  // BuyController::Rewards() adds a money row only for counts above 0, so 0 keeps the popup's
  // purchase out of the rewards.
  item->GoldsCount = isInPopup ? 0 : product.GoldValue;
  item->CreditsCount = isInPopup ? 0 : product.CreditValue;

  ShowAmount(GoldCount, product.GoldValue);
  ShowAmount(CreditsCount, product.CreditValue);
  _image->sprite = item->itemSprite;
  const std::string bonusKey = BonusOf(product.ProductID);
  bonus->SetActive(!bonusKey.empty());
  _bonusCount->SetLocalizationKey(bonusKey);
  // Keeps BuyController::OnSuccess() from marking the bundle as bought, since it can be bought
  // repeatedly.
  BuyController->CanBought = false;
  BuyController->Offer(std::move(item));
}
