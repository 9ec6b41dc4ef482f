/*
 * Answers the trees' questions from the unit's current settings, path and line to the enemy.
 */
#include "game/match/ai/tasks/conditions.h"

#include "engine/navigation/nav_agent.h"

namespace {

constexpr float kOrderedPace = 1;  // speed for orders that have none

}

// Changes WalkSpeed as a side effect, but only while an order is present.
bool IsMoveOrderRecieved::Holds() const {
  auto& movement = Me().MovementSettings;
  if (!movement.IsMoveOrderRecieved) return false;
  movement.WalkSpeed = movement.UseCustomWalkSpeed ? movement.CustomWalkSpeed : kOrderedPace;
  return true;
}

bool IsTargetClearlyVisible::Holds() const {
  return Enemy().Root && Me().Controller && !Me().AttackSettings.IsRangeAttacker;
}

TaskResult SeesEnemy::EachTick() {
  const bool sees = Enemy().Exist() && HasFreeLine(Me().AttackSettings.LookRange);
  return sees ? TaskResult::Success : TaskResult::Failure;
}

TaskResult IsEnemyOutOfReach::EachTick() {
  const BehaviorData::Unit& me = Me();
  // Without an agent, this is false and the task fails. The line to the enemy is checked only
  // after arrival.
  const bool hasArrived =
      me.Agent && me.Agent->RemainingDistance() <= me.MovementSettings.TargetReachedDistance;
  const bool isOut = hasArrived && Enemy().Exist() && !HasFreeLine(me.AttackSettings.LookRange);
  return isOut ? TaskResult::Success : TaskResult::Failure;
}
