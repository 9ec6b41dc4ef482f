// A cup with others in it for whoever looks at the menu alone.
#pragma once

class GameOnManager;
struct PlayerSettingsData;

void JoinCup(GameOnManager& manager, PlayerSettingsData& profile);  // the one that runs; once it is known
