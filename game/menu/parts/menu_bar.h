#pragma once

void UpdateMenuBar();  // shows the player's name, sign and level anew; a match has no such bar
