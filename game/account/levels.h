// A player's progress through the levels.
#pragma once

#include "services/backend/records/player_settings_data.h"

inline constexpr int kHighestLevel = 100;

// Raises the level to match the player's experience, if necessary by several levels. Doesn't use up
// experience.
void RaiseLevel(PlayerSettingsData::PlayerProgress& progress);
int NextLevel(int level);  // the highest level returns itself

// For progress bars and rings: from 0 to 1. Returns 1 if `from` and `to` are the same, as at the highest
// level.
float ShareOfWay(std::int64_t reached, std::int64_t from, std::int64_t to);
// Progress towards the next level. Empty if the catalogue doesn't have the levels.
std::optional<float> ShareOfLevel(const PlayerSettingsData::PlayerProgress& progress);
