#pragma once

void UpdateMenuBar();  // shows the player's name, level and money anew; a match has no such bar
