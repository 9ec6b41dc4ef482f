// The developers' commands for the tournament service. They remember ids of earlier answers, so that the next
// command needs none: "gotmlist", "gotme", "goss".
#pragma once

struct GameOnConsole {
  std::string lastTournamentId, lastPrizeId, lastMatchId;
  std::string nextLeaderboardPage;  // empty: the first one

  GameOnConsole();  // registers the commands, which use it from then on
  GameOnConsole(const GameOnConsole&) = delete;
};
