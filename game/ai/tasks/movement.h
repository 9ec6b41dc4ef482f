// How opponents walk and wait. Times are in seconds; -1 switches a limit off.
#pragma once

#include "game/ai/tasks/unit_task.h"

// To the place that a point task has chosen. It never succeeds: arriving is a failure, too. An agent that is
// under way goes on to its old goal, so whoever wants it elsewhere stops it first.
class MoveToPos : public UnitAction {
 public:
  float checkingTime = -1;   // from its start until it gives way to the tree
  float maxMovingTime = -1;  // for one walk, over several starts, until the place is given up
  bool needRotate = false;   // faces the enemy meanwhile
  FIELDS_AFTER(UnitTask<Action>, MoveToPos, checkingTime, maxMovingTime, needRotate)

 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  TaskResult Walk();
  void GiveUp();

  double lastCheckTime = 0;         // of its start
  double lastCheckMovingTime = -1;  // of the walk's
};

// After the enemy, until the gun reaches him.
class MoveToEnemy : public UnitAction {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;
};

// Longer after a target was lost, where the unit lingers. A new target, an order, fear and stun end it.
class MovementWait : public UnitAction {
 public:
  float usualWaitTimeMin = 1, usualWaitTimeMax = 1.5f;
  float loseTargetWaitTimeMin = 3, loseTargetWaitTimeMax = 9;
  FIELDS_AFTER(UnitTask<Action>, MovementWait, usualWaitTimeMin, usualWaitTimeMax, loseTargetWaitTimeMin,
               loseTargetWaitTimeMax)

 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  float usualWaitTime = 0, loseTargetWaitTime = 0;  // that are left
  bool enemyExist = false;                          // when it started
};
