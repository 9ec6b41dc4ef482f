/*
 * Compares experience with the catalogue's score table to raise levels and to fill progress bars;
 * both use the same table lookup.
 */
#include "game/account/levels.h"

#include "game/account/playfab_manager.h"

bool PlayFabManager::TryGetScoresToLevelUp(const std::vector<int>& levels,
                                           std::vector<std::int64_t>& scores) const {
  const auto* tables =
      _playFabStore ? _playFabStore->ItemInitSettings<LevelScores>("ScoresToLevelUp") : nullptr;
  if (!tables || tables->empty()) return false;
  for (const int level : levels) {
    if (const auto* score = tables->front()->Find(std::to_string(level))) scores.push_back(*score);
  }
  // Counts the whole vector, so callers must pass it empty.
  return scores.size() == levels.size();
}

void RaiseLevel(PlayerSettingsData::PlayerProgress& progress) {
  for (;;) {
    std::vector<std::int64_t> needed;
    // A level missing from the table ends the climb, so RaiseLevel() needs no other upper limit.
    if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({progress.CurrentLevel + 1}, needed)) return;
    if (progress.Experience < needed.front()) return;
    ++progress.CurrentLevel;
  }
}

int NextLevel(int level) {
  return std::min(level + 1, kHighestLevel);
}

float ShareOfWay(std::int64_t reached, std::int64_t from, std::int64_t to) {
  // Also avoids dividing by zero.
  if (from >= to) return 1;
  return Clamp01(static_cast<float>(reached - from) / static_cast<float>(to - from));
}

std::optional<float> ShareOfLevel(const PlayerSettingsData::PlayerProgress& progress) {
  const int level = progress.CurrentLevel;
  std::vector<std::int64_t> needed;
  // At level 100 both entries are level 100, so the share is 1.
  if (!PlayFabManager::Instance()->TryGetScoresToLevelUp({level, NextLevel(level)}, needed)) return {};
  return ShareOfWay(progress.Experience, needed[0], needed[1]);
}
