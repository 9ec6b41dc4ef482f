// For `./run --show Menu/…`: a made-up tournament with other players in it.
#pragma once

class GameOnManager;
struct PlayerSettingsData;

// Enters the current tournament; call it once that is known.
void JoinCup(GameOnManager& manager, PlayerSettingsData& profile);
