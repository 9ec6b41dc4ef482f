/*
 * Compares the given moment with the account store's UTC time in milliseconds.
 */
#include "game/tournament/tournament_time.h"

#include "game/backend/account/own.h"

bool TournamentTime::HasCome(double milliseconds) {
  return static_cast<double>(Own::Store().UtcNow().UnixMilliseconds()) >= milliseconds;
}
