// The table of players and the results pages, with made-up values:
//
//   ./run --show Scoreboard      also ScoreboardFFA and ScoreboardGV
//   ./run --show Results         the first results page; also ResultsFFA and ResultsGV
//   ./run --show Experience      the second page
//   ./run --show Boxes           the third page, with one box left to open
//   ./run --show RewardsGV       rewards for a match against monsters; for a tournament: RewardsTournament
#pragma once

#include "game/framework/rooms/game_modes.h"

void RegisterResultScenes();
void BuildInventedResults(GameMode mode, int page);  // shows the given page of the results after a match
