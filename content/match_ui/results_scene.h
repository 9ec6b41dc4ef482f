// The table of players and the pages after a match, with invented figures: ./run --show Scoreboard, ./run
// --show Results. Without teams and against the monsters they are "ScoreboardFFA", "ResultsGV" and so on.
#pragma once

void RegisterResultScenes();
