// The leagues. PlayFabManager::TryGetLeague() returns the player's.
#pragma once

#include "services/backend/records/item_settings.h"

inline constexpr float kWholeRing = 0.75f;  // how much of its ring a completed league fills

// Call this for the player's current league. If it is new to them, the menu announces it and gives them its
// crate.
void RememberLeague(const std::string& name);
// The lowest league that the menu still has to announce. There may be several, because the player can start
// the next match without returning to the menu.
std::optional<LeagueData> NewLeague();
std::vector<LeagueData> AllLeagues();  // lowest first; empty until the catalogue has loaded
// Reaches 1 one point before the next league begins. Always 1 in the last league.
float ShareOfLeague(const LeagueData& league, std::int64_t rating);
