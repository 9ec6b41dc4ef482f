#include "game/menu/loadout/consumable_tile.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/backend/account/own.h"
#include "game/backend/character/slots.h"

int EquipmentLoadoutConsumableTile::GetAmount(ConsumableItemType type) {
  const auto profile = Own::Profile();
  return profile ? Slots::StockOf(*profile, std::string(EnumName(type))) : 0;
}

void EquipmentLoadoutConsumableTile::UpdateView() {
  const auto profile = Own::Profile();
  if (!profile) return;
  using enum ConsumableItemType;
  amountText->text = amountPrefix + ToText(GetAmount(type));
  if (warning) warning->SetActive(GetAmount(Grenade) == 0 || GetAmount(MedKit) == 0);
  if (slotsText && !slotsTextFormat.empty())
    slotsText->text = Format(slotsTextFormat, profile->Slots.Get(std::string(EnumName(type))));
}
