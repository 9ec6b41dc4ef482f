// Shows the pause menu with the player's own loadouts: ./run --show Pause
#pragma once

void BuildPauseScene();
