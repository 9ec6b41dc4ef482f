// Draws the contents of a crate. The game does this itself, so that the player gets what they still need. The
// backend only checks that the result is possible.
#pragma once

#include "services/backend/records/item_settings.h"

std::vector<CrateOptionItem> RollCrate(const CrateInitSettings& crate);
// The most blueprints that the player can get from the crate; 0 if they need none.
int MostBlueprints(const CrateInitSettings& crate);

// True if the crate has slots for blueprints or skins, but the player doesn't need any of them.
bool HasNothingNew(const CrateInitSettings& crate);
