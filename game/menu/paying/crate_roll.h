// What a crate gives is rolled by the game, so that it brings what the player still lacks; the backend checks
// it.
#pragma once

#include "services/backend/records/item_settings.h"

std::vector<CrateOptionItem> RollCrate(const CrateInitSettings& crate);
int MostBlueprints(const CrateInitSettings& crate);  // that it may bring him; 0 when he lacks none

// It has places for blueprints or skins, and the player lacks none that they could bring.
bool HasNothingNew(const CrateInitSettings& crate);
