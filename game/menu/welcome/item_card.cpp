/*
 * Fills one reward card from a Card, setting the visibility of each optional part every time, so a
 * card used again for another reward shows no leftover image or amount.
 */
#include "game/menu/welcome/item_card.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/item_widgets.h"

void ItemCardUnlock::UpdateView(const Card& card) {
  countText->text = ToText(card.count);
  countText->Owner().SetActive(card.count > 0);
  statusGO->SetActive(card.count == 0);
  title->SetLocalizationKey(card.titleKey);
  // An empty universe gives an empty key, not the bare prefix; "Mars" would give "ip_title_mars".
  universeName->SetLocalizationKey(card.universe.empty() ? "" : "ip_title_" + ToLower(card.universe));
  currencyGoldsImage->SetActive(card.type == Type::CurrencyGolds);
  currencyCreditsImage->SetActive(card.type == Type::CurrencyCredits);
  const bool isMoney = card.type == Type::CurrencyGolds || card.type == Type::CurrencyCredits;
  weaponAndGearImage->Owner().SetActive(!isMoney);
  if (!isMoney) weaponAndGearImage->UpdateView(card.previewIcon, card.type == Type::Weapon);
  rarityView->UpdateView(card.rarity);
}
