// For `./run --show Menu/…`: equipment in every possible state.
#pragma once

struct PlayerSettingsData;

// Some is new, some can be built or upgraded, some is being upgraded.
void Equip(PlayerSettingsData& profile);
