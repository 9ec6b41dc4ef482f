// Plays one match by itself, through the operations behind the buttons: to watch, to check and to measure.
#pragma once

// From the first scene to the menu after the match; the round lasts that long.
void StartAutopilot(int roundSeconds);
void StartAutopilotAgainstMonsters();  // until they have won
