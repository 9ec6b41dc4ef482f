// What a score brings at the end of a tournament match or of a match against monsters. The result page shows
// it and asks for one kind after the other; the service pays no more.
#pragma once

#include "game/backend/catalogue/reward_code.h"

inline std::vector<Reward> TournamentRewards(int score) {
  const float golds = static_cast<float>(score) * 0.1f;
  return {{RewardKind::Golds, static_cast<int>(std::ceil(golds))},
          {RewardKind::Credits, static_cast<int>(std::ceil(golds * 5))}};
}

inline std::vector<Reward> MonsterRewards(int score, int waves) {
  const float golds = static_cast<float>(score) * 0.05f;
  return {{RewardKind::Golds, static_cast<int>(golds)},
          {RewardKind::Credits, static_cast<int>(golds * 5)},
          {RewardKind::Grenade, waves / 2},
          {RewardKind::MedKit, waves / 2}};
}
