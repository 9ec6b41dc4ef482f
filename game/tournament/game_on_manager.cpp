/*
 * StartGameOn leaves hiding the loader to its caller; EnterMatch needs a non-empty onError.
 */
#include "game/tournament/game_on_manager.h"

bool GameOnManager::StartGameOn() {
  return false;
}

void GameOnManager::EnterMatch(std::function<void()>, std::function<void()> onError) {
  Log::Warning("EnterMatch() currentTournamentInfo == null");
  onError();
}
