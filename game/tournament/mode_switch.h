// From the career into a tournament and back. The way goes through the backend and ends in a new menu.
#pragma once

#include "services/backend/records/player_settings_data.h"

class MainSceneConnection;

namespace ModeSwitch {

// `rewrite` says which tournament the player is in from now on; none is the career. Of the hub, which may be
// absent, the loader covers the way. Does nothing while another switch is under way, or without a profile.
void Start(Ref<MainSceneConnection> hub,
           const std::function<void(PlayerSettingsData::TournamentData&)>& rewrite,
           const std::vector<int>& unlockedUniverses = {});

// Its results are still to be seen.
void KeepLastTournament(PlayerSettingsData::TournamentData& tournament);

}
