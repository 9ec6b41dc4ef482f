// How an armed opponent fights: it charges, and fires in bursts as soon as it is near enough. Times are in
// seconds; -1 switches a limit off.
#pragma once

#include "game/ai/tasks/unit_attack.h"

class RangeAttack : public UnitAttack {
 public:
  float checkingTime = -1;   // without a burst, until the tree goes on
  float maxMovingTime = -1;  // without a burst, over several starts, until the target is dropped
  float atackDelay = 2.5f;   // of a burst
  float atackCoef = 0.4f;    // on the harm done to humans
  int heatShotPercent = 20;  // of the hits are in the head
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
  bool AtackRange();  // false: nobody can be hit
  float Damage() const;

  double lastCheckTime = 0;         // of the start, or of the burst's last tick
  double lastCheckMovingTime = -1;  // of the present chase's start
  bool canAtack = false;            // a burst is under way, also into the next start
  bool hasShot_ = false;            // in this burst
  double attackTime = 0;            // its end
  double attackRateTime = 0;        // of the next shot
  float attackRate = 0.3f;          // between two of them
};
