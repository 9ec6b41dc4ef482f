// Things in each state for whoever looks at the menu alone.
#pragma once

struct PlayerSettingsData;

void Equip(PlayerSettingsData& profile);  // some are new, some can be built or raised, some take their time
