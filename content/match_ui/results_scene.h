// The table of players and the pages after a match, with invented figures:
//
//   ./run --show Scoreboard      also ScoreboardFFA and ScoreboardGV
//   ./run --show Results         also ResultsFFA and ResultsGV
//   ./run --show Experience      the results' second page
//   ./run --show Boxes           their third, with one box left to open
//   ./run --show RewardsGV       what a match against monsters brings, RewardsTournament: one of a tournament
#pragma once

#include "game/match/game_modes.h"

void RegisterResultScenes();
void BuildInventedResults(GameMode mode, int page);  // after a match, with this page open
