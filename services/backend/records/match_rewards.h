// The rewards for a match, calculated by both the game and the service.
#pragma once

#include "engine/base/json.h"
#include "services/backend/records/reward_code.h"

// The number of boxes that a player may open after a match, by rule: 1 for the winner, 2 and 3 for others.
// Videos and Golds add more.
inline int BoxesToOpen(int rewardsLogicId) {
  constexpr std::array kBoxes{4, 3, 2};
  return rewardsLogicId >= 1 && rewardsLogicId <= std::ssize(kBoxes) ? kBoxes[rewardsLogicId - 1] : 0;
}
inline constexpr int kBoxesForVideo = 2;

// Rewards that a player has won but not collected yet. Every menu requests them when it opens.
struct OwedRewards {
  int boxes = 0;                      // how many may still be opened
  std::vector<int> opened = {};       // numbers of the open boxes, out of nine
  bool hasBlueprints = false;         // one of them had blueprints: a first match gives a whole weapon
  bool video = false, golds = false;  // whether these can still add boxes
  bool training = false;              // whether to ask if the training should end
  int levels = 0;
  FIELDS(OwedRewards, boxes, opened, hasBlueprints, video, golds, training, levels)
};

// Tournament matches, and matches against monsters, are paid by score.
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
