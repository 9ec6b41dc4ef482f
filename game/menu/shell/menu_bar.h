#pragma once

// Updates the player's name, kill sign and level in the menu's bar. Does nothing in a match.
void UpdateMenuBar();
