// A player's progress through levels and leagues. Shares range from 0 to 1, for progress bars and rings.
#pragma once

#include "services/backend/records/item_settings.h"
#include "services/backend/records/player_settings_data.h"

inline constexpr int kHighestLevel = 100;
inline constexpr float kWholeRing = 0.75f;  // how much of its ring a completed league fills

// Raises the level to match the player's experience, if necessary by several levels. Doesn't use up
// experience.
void RaiseLevel(PlayerSettingsData::PlayerProgress& progress);
int NextLevel(int level);  // the highest level returns itself

// Returns 1 if `from` and `to` are the same, as at the highest level.
float ShareOfWay(std::int64_t reached, std::int64_t from, std::int64_t to);
// Progress towards the next level. Empty if the catalogue doesn't have the levels.
std::optional<float> ShareOfLevel(const PlayerSettingsData::PlayerProgress& progress);
// Call this for the player's current league. If it is new to them, the menu announces it and gives them its
// crate.
void RememberLeague(const std::string& name);
// The lowest league that the menu still has to announce. There may be several, because the player can start
// the next match without returning to the menu.
std::optional<LeagueData> NewLeague();
std::vector<LeagueData> AllLeagues();  // lowest first; empty until the catalogue has loaded
// Reaches 1 one point before the next league begins. Always 1 in the last league.
float ShareOfLeague(const LeagueData& league, std::int64_t rating);
