/*
 * Registers the task classes with TreeTypes by their C++ type, in one pass over four lists.
 */
#include "game/ai/tasks/all_tasks.h"

#include "engine/physics/character_mover.h"
#include "engine/trees/tree_file.h"
#include "game/ai/cover_system.h"
#include "game/ai/patrol_path.h"
#include "game/ai/tasks/conditions.h"
#include "game/ai/tasks/grenade_attack.h"
#include "game/ai/tasks/morkin_chase.h"
#include "game/ai/tasks/morkin_melee.h"
#include "game/ai/tasks/move_to_point.h"
#include "game/ai/tasks/movement.h"
#include "game/ai/tasks/points.h"
#include "game/ai/tasks/range_attack.h"
#include "game/ai/tasks/select_point_to_move.h"

namespace {

// The fold over the comma calls AddTask once for each type, in the order in which they are listed.
template <class... Tasks>
void Add() {
  (TreeTypes::AddTask<Tasks>(), ...);
}

}

void AddTreeTasks() {
  // UnitTest is left out because it is abstract; a new concrete task has to join one of these
  // lists before a tree's file can use it.
  Add<IsAlive, IsCanMove, IsCanPatrol, IsCanShoot, IsEnemyFinded, IsHaveTarget, IsInFear, IsInStun,
      IsMoveOrderRecieved, IsTargetClearlyVisible, AnimatorMovementCheck, CheckEnemy, SeesEnemy,
      IsEnemyOutOfReach>();
  Add<GetNearPoint, GetPatrolPoint, FearPoint, RetreatPoint, SelectPointToMove>();
  Add<MoveToPos, MoveToEnemy, MovementWait, MoveToPoint>();
  Add<RangeAttack, GrenadeAttack, MorkinMoveToEnemy, MeleeMorkinAttack, BossCorranAttack, MeleeAttack>();
}
