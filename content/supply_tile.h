// Medikits or grenades on a plate: how many the player has, and how many of them he may use in each
// life. The equipment and the pause show both kinds, one below the other.
#pragma once

#include "content/pieces.h"
#include "game/menu/loadout/consumable_tile.h"

EquipmentLoadoutConsumableTile& FillSupplyTile(SceneObject& plate, ConsumableItemType type, float picture);
