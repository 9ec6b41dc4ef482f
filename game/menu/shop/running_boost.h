#pragma once

#include "game/backend/catalogue/item_settings.h"
#include "services/backend/records.h"

// The player's boost of this kind that runs longest; Temp: of any kind. None: no such boost runs.
const InventoryItem* RunningBoost(BoostTypes type);
