// The pause over the yard, with the player's own loadouts: ./run --show Pause
#pragma once

void BuildPauseScene();
