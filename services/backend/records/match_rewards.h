// What a match brings, as the game shows it and the service reckons it.
#pragma once

#include "engine/base/json.h"
#include "services/backend/records/reward_code.h"

// The boxes that may be opened after a match, by the rules 1 (he has won), 2 and 3. A video adds some, and so
// do Golds.
inline int BoxesToOpen(int rewardsLogicId) {
  constexpr std::array kBoxes{4, 3, 2};
  return rewardsLogicId >= 1 && rewardsLogicId <= std::ssize(kBoxes) ? kBoxes[rewardsLogicId - 1] : 0;
}
inline constexpr int kBoxesForVideo = 2;

// What a player has won and not yet got. Each menu that opens asks for it.
struct OwedRewards {
  int boxes = 0;                      // that he may still open
  std::vector<int> opened = {};       // of the nine that stand there, by their numbers
  bool hasBlueprints = false;         // out of one of them: the first match brings a whole weapon
  bool video = false, golds = false;  // whether these still add some
  bool training = false;              // the question whether it ends
  int levels = 0;
  FIELDS(OwedRewards, boxes, opened, hasBlueprints, video, golds, training, levels)
};

// A tournament's match and one against monsters are paid by their score.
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
