// How an armed bot fights: it runs towards the enemy, and fires in bursts once it is near enough. Times are
// in seconds; -1 disables a limit.
#pragma once

#include "game/match/ai/tasks/unit_attack.h"

class RangeAttack : public UnitAttack {
 public:
  float checkingTime = -1;   // succeeds after this time without a burst
  float maxMovingTime = -1;  // drops the target after this time without a burst, even over several starts
  float atackDelay = 2.5f;   // duration of a burst
  float atackCoef = 0.4f;    // factor on the damage to human players
  int heatShotPercent = 20;  // percentage of hits to the head
  FIELDS_AFTER(UnitTask<Action>, RangeAttack, checkingTime, maxMovingTime, atackDelay, atackCoef,
               heatShotPercent)

 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  TaskResult Fight();
  void Chase();
  void AimAtEnemy() const;
  void DropTarget();
  void StartAtackRange();
  void ShootWhenDue();
  bool AtackRange();  // false if it can't hit anything
  float Damage() const;

  double lastCheckTime = 0;         // when this task started, or the last tick of a burst
  double lastCheckMovingTime = -1;  // when the current chase started
  bool canAtack = false;            // a burst is in progress; it may continue after a restart
  bool hasShot_ = false;            // whether it has shot in this burst
  double attackTime = 0;            // end of the burst
  double attackRateTime = 0;        // time of the next shot
  float attackRate = 0.3f;          // seconds between two shots
};
