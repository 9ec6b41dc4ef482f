// Switches from the career to a tournament and back. Saves the change to the backend, then reloads the menu.
#pragma once

#include "services/backend/records/player_settings_data.h"

class MainSceneConnection;

namespace ModeSwitch {

// `rewrite` sets the player's new tournament, or none for the career. `hub` shows a loading screen in the
// meantime; it may be null. Does nothing during another switch, or without a profile.
void Start(Ref<MainSceneConnection> hub,
           const std::function<void(PlayerSettingsData::TournamentData&)>& rewrite,
           const std::vector<int>& unlockedUniverses = {});

// Returns the chosen loadout or, if a tournament doesn't allow its universe, the first one that it allows.
// `count` is the number of loadouts.
int AllowedLoadout(int chosen, const std::vector<int>& universes, std::ptrdiff_t count);

// Remembers the tournament that the player is leaving, because they haven't seen its results yet.
void KeepLastTournament(PlayerSettingsData::TournamentData& tournament);

}
