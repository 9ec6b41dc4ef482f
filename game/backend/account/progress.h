// A player's way through the levels and leagues. Its shares run from 0 to 1, for bars and rings.
#pragma once

#include "services/backend/records/item_settings.h"
#include "services/backend/records/player_settings_data.h"

inline constexpr int kHighestLevel = 100;
inline constexpr float kWholeRing = 0.75f;  // the fill of a league's ring once the league is passed

// The level that his experience is worth. Several may come at once; none costs experience.
void RaiseLevel(PlayerSettingsData::PlayerProgress& progress);
int NextLevel(int level);  // after the highest one: itself

// Full where both ends are the same, as at the highest level.
float ShareOfWay(std::int64_t reached, std::int64_t from, std::int64_t to);
// On his way to the next level. None: the catalogue doesn't tell.
std::optional<float> ShareOfLevel(const PlayerSettingsData::PlayerProgress& progress);
// He is in it, perhaps for the first time: the menu tells him so, once, and gives him its crate.
void RememberLeague(const std::string& name);
std::vector<LeagueData> AllLeagues();  // the lowest first; empty until the catalogue has loaded
// Full one point before the next league, and in the last one.
float ShareOfLeague(const LeagueData& league, std::int64_t rating);
