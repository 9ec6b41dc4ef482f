/*
 * Shows how many consumables of one kind the player has, how many slots they fill if the tile has
 * a text for that, and a warning shared by both kinds.
 */
#include "game/menu/equipment/consumable_tile.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"

int EquipmentLoadoutConsumableTile::GetAmount(ConsumableItemType type) {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!profile) return 0;
  // Adds two stocks: 3 in Items and 2 in Progress give 5. Types other than MedKit read the
  // Grenades counter.
  const auto item = profile->Items.Get(std::string(EnumName(type)));
  const int kept =
      type == ConsumableItemType::MedKit ? profile->Progress.MedKits : profile->Progress.Grenades;
  return (item ? item->Amount : 0) + kept;
}

void EquipmentLoadoutConsumableTile::UpdateView() {
  const auto profile = PlayFabManager::Instance()->PlayerSettings();
  if (!profile) return;
  using enum ConsumableItemType;
  amountText->text = amountPrefix + ToText(GetAmount(type));
  // Looks at both kinds whatever this tile's own type is.
  if (warning) warning->SetActive(GetAmount(Grenade) == 0 || GetAmount(MedKit) == 0);
  if (slotsText && !slotsTextFormat.empty())
    slotsText->text = Format(slotsTextFormat, profile->Slots.Get(std::string(EnumName(type))));
}
