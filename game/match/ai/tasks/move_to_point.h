// A task that always fails. It and its fields only exist because trees may still contain them.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"
#include "game/match/ai/tree_variables.h"

// Only EachTick() is overridden, so starting or stopping this task does nothing of its own.
class MoveToPoint : public Action {
 public:
  enum class MoveType { None, Run, Walk, Backward };

  MoveType moveType = MoveType::None;
  // EachTick() follows none of these pointers, so the result is the same whether they are set or
  // null.
  std::shared_ptr<UnitControllerVar> unitController;
  std::shared_ptr<SharedTransform> enemyRoot, attackTarget, pointToMove;
  std::shared_ptr<SharedObject> enemyController;
  std::shared_ptr<MoveTargetTypeSharedVariable> moveTargetType;
  std::shared_ptr<SharedBool> canMove, stun, fear, movingInProgress, isRangeAttacker, isTargetFinded, isAlive,
      isMoveOrderRecieved, useCustomDirection, isEnemyReloadSlug, stopMoveIfEmenyReloadSlug,
      useCustomWalkSpeed, useCustomPatrolSpeed, stepBackAfterAttack, cutSceneUnlock;
  std::shared_ptr<SharedFloat> customWalkSpeed, customPatrolSpeed, targetReachedDistance;
  // Plain values of this object, unlike isTargetFinded and fear above, which point to shared
  // variables.
  bool _isTargetFinded = false, _fear = false;
  // Names each data member above, including the two with an underscore. A new member needs an
  // entry here, too.
  FIELDS(MoveToPoint, moveType, unitController, enemyRoot, attackTarget, pointToMove, enemyController,
         moveTargetType, canMove, stun, fear, movingInProgress, isRangeAttacker, isTargetFinded, isAlive,
         isMoveOrderRecieved, useCustomDirection, isEnemyReloadSlug, stopMoveIfEmenyReloadSlug,
         useCustomWalkSpeed, useCustomPatrolSpeed, stepBackAfterAttack, cutSceneUnlock, customWalkSpeed,
         customPatrolSpeed, targetReachedDistance, _isTargetFinded, _fear)

 protected:
  // Never returns Running, so the task can't hold up its tree for a further tick.
  TaskResult EachTick() override { return TaskResult::Failure; }
};
