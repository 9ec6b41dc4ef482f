// How a monster fights next to its target: it keeps moving closer, and strikes at the rate of its claws.
#pragma once

#include "game/match/ai/tasks/morkin_attack.h"

class MeleeMorkinAttack : public MorkinAttack {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  void CloseIn();
  void StartAtack();

  bool canAtack = false;      // the monster has begun to strike
  double attackRateTime = 0;  // time of the next blow
  float attackRate = 0.3f;    // seconds between two blows
};

class BossCorranAttack : public MeleeMorkinAttack {};

// A task that does nothing.
class MeleeAttack : public UnitAction {};
