// How a monster fights beside its target: it keeps closing in, and strikes at the rate of its claws.
#pragma once

#include "game/ai/tasks/morkin_attack.h"

class MeleeMorkinAttack : public MorkinAttack {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  void CloseIn();
  void StartAtack();

  bool canAtack = false;      // it has its arms up
  double attackRateTime = 0;  // of the next blow
  float attackRate = 0.3f;    // seconds between two
};

class BossCorranAttack : public MeleeMorkinAttack {};

// A step that does nothing.
class MeleeAttack : public UnitAction {};
