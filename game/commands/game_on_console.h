// Console commands for the tournament service. They remember the IDs from earlier answers, so you can call
// "gotmlist", "gotme" and "goss" without any.
#pragma once

struct GameOnConsole {
  std::string lastTournamentId, lastPrizeId, lastMatchId;
  std::string nextLeaderboardPage;  // empty: the first page

  GameOnConsole();  // registers the commands, which then use this object
  GameOnConsole(const GameOnConsole&) = delete;
};
