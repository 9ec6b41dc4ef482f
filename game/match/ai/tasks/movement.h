// How bots and monsters walk and wait. Times are in seconds; -1 disables a limit.
#pragma once

#include "game/match/ai/tasks/unit_task.h"

// Walks to the place that a PointTask has chosen. It never succeeds: arriving counts as a failure, too. A
// moving agent continues to its old destination, so stop it first to send it elsewhere.
class MoveToPos : public UnitAction {
 public:
  float checkingTime = -1;   // fails after this time, so that the tree can decide again
  float maxMovingTime = -1;  // gives up the destination after this time, even over several starts
  bool needRotate = false;   // faces the enemy while walking
  FIELDS_AFTER(UnitTask<Action>, MoveToPos, checkingTime, maxMovingTime, needRotate)

 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  TaskResult Walk();
  void GiveUp();

  double lastCheckTime = 0;         // when this task started
  double lastCheckMovingTime = -1;  // when the walk started
};

// Follows the enemy until it is in the gun's range.
class MoveToEnemy : public UnitAction {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;
};

// Waits for a moment, or longer if the unit has lost its target. A new target, an order, fear or a stun ends
// the wait.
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
  float usualWaitTime = 0, loseTargetWaitTime = 0;  // seconds left
  bool enemyExist = false;                          // whether there was an enemy when the task started
};
