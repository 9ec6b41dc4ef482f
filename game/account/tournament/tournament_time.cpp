/*
 * Compares the store's current UTC time with a given moment.
 */
#include "game/account/tournament/tournament_time.h"

#include "game/account/own.h"

bool TournamentTime::HasCome(double milliseconds) {
  return static_cast<double>(Own::Store().UtcNow().UnixMilliseconds()) >= milliseconds;
}
