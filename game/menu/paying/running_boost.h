// Finds active boosts.
#pragma once

#include "services/backend/records.h"
#include "services/backend/records/item_settings.h"

// The player's active boost of this kind that lasts longest, or null. BoostTypes::Temp stands for any kind.
const InventoryItem* RunningBoost(BoostTypes type);
