// Plays one match automatically, by calling the functions behind the buttons. Used for demonstrations, tests
// and benchmarks.
#pragma once

// Plays from the first scene until the menu after the match. The round lasts `roundSeconds`.
void StartAutopilot(int roundSeconds);
void StartAutopilotAgainstMonsters();  // until the monsters have won
