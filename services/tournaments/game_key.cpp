/*
 * Takes the key from the deployment's settings, reading them on each call.
 */
#include "services/tournaments/game_key.h"

#include "services/deployment.h"

std::string TournamentGameKey() {
  return ReadDeployment().TournamentGameKey;
}
