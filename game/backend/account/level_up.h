// The level that a player's experience is worth.
#pragma once

#include "game/backend/account/player_settings_data.h"

// Several levels may come at once; none costs experience.
void RaiseLevel(PlayerSettingsData::PlayerProgress& progress);
