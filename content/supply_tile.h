// Fills a plate with medikits or grenades: how many the player has, and how many can be used in each life.
// The equipment page and the pause menu show both kinds, one below the other.
#pragma once

#include "content/pieces.h"
#include "game/menu/loadout/consumable_tile.h"

EquipmentLoadoutConsumableTile& FillSupplyTile(SceneObject& plate, ConsumableItemType type, float picture);
