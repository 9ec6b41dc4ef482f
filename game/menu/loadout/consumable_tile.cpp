/*
 * Fills a supply tile with the stock and slot count from the profile, both found under the name of
 * the enum value.
 */
#include "game/menu/loadout/consumable_tile.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization.h"
#include "game/match/player/slots.h"

int EquipmentLoadoutConsumableTile::GetAmount(ConsumableItemType type) {
  const auto profile = Own::Profile();
  return profile ? Slots::StockOf(*profile, std::string(EnumName(type))) : 0;
}

void EquipmentLoadoutConsumableTile::UpdateView() {
  const auto profile = Own::Profile();
  // Without a profile the tile keeps its old content, whereas GetAmount would report 0 and bring
  // up the warning.
  if (!profile) return;
  const int amount = GetAmount(type);
  amountText->text = amountPrefix + ToText(amount);
  amountText->color = amount > 0 ? Look::kText : Look::kBad;
  if (warning) warning->SetActive(amount == 0);
  // The stock is already updated here, so a tile without slots still shows its amount.
  if (!slotsText || slotsTextFormat.empty()) return;
  slotsText->text =
      Format(Localization::GetValue(slotsTextFormat, {}), profile->Slots.Get(std::string(EnumName(type))));
  slotsText->SetEnabled(!IsMonsterMatch());  // players can use all they have in these matches
}
