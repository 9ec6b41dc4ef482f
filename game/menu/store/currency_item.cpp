/*
 * Fills one tile of the store with a currency bundle and hands the matching shop item to
 * BuyController. OnFillItem builds the item, shows its amount, picture and bonus text, and offers
 * the item last, because the move leaves nothing to read from it.
 */
#include "game/menu/store/currency_item.h"

#include "engine/ui/look.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/services/localization_text.h"
#include "game/menu/store/buy_controller.h"

namespace {

// The catalogue's words for a bundle that is worth more; empty: none.
std::string BonusOf(const std::string& productId) {
  const CatalogItem* item = PlayFabManager::Instance()->PlayFabStore().GetItemFromCatalog(productId);
  // A product that the catalogue doesn't know, or that has no custom data, has no bonus, so
  // nothing is parsed.
  if (!item || item->CustomData.empty()) return "";
  const auto bonus =
      ReadJson<CurrenciesInitSettings>(item->CustomData, productId).value_or(CurrenciesInitSettings());
  return bonus.NeedBonus && bonus.BonusText != "None" ? bonus.BonusText : "";
}

}

void CurrencyItem::OnFillItem(const InAppPurchase& product, bool isInPopup) {
  auto item = std::make_shared<ShopItemsData>();
  item->type = "Consumable";
  item->purchaseId = product.ProductID;
  item->itemName = product.TitleLocalizationKey;
  item->SetItemSpriteName(product.StoreSpriteName);
  item->Tag = isInPopup ? "PopupNotEnoughCurrency" : "";
  item->GoldsCount = isInPopup ? 0 : product.GoldValue;
  item->CreditsCount = isInPopup ? 0 : product.CreditValue;

  // The amount shown comes from the product, because the item's own counts are 0 in the popup. If
  // a product has both currencies, only the gold is shown.
  const bool isGold = product.GoldValue > 0;
  _count->text = ToText(isGold ? product.GoldValue : product.CreditValue);
  _count->color = isGold ? Look::kGold : Look::kSilver;
  _image->sprite = item->itemSprite;
  const std::string bonusKey = BonusOf(product.ProductID);
  bonus->SetActive(!bonusKey.empty());
  _bonusCount->SetLocalizationKey(bonusKey);
  BuyController->CanBought = false;
  BuyController->Offer(std::move(item));
}
