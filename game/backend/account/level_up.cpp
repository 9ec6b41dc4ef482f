/*
 * Climbs one level at a time until no score is known for the next one or the experience falls
 * short of it.
 */
#include "game/backend/account/level_up.h"

#include "game/backend/account/playfab_manager.h"

void RaiseLevel(PlayerSettingsData::PlayerProgress& progress) {
  for (;;) {
    std::vector<std::int64_t> needed;
    if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({progress.CurrentLevel + 1}, needed)) return;
    if (progress.Experience < needed.front()) return;
    ++progress.CurrentLevel;
  }
}
