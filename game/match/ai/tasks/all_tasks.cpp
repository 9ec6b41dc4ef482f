/*
 * Hands each task class to TreeTypes, grouped into checks, choices of a place, movement and
 * attacks.
 */
#include "game/match/ai/tasks/all_tasks.h"

#include "engine/physics/character_mover.h"
#include "engine/trees/tree_file.h"
#include "game/match/ai/cover_system.h"
#include "game/match/ai/tasks/choose_enemy.h"
#include "game/match/ai/tasks/choose_place.h"
#include "game/match/ai/tasks/conditions.h"
#include "game/match/ai/tasks/grenade_attack.h"
#include "game/match/ai/tasks/morkin_chase.h"
#include "game/match/ai/tasks/morkin_melee.h"
#include "game/match/ai/tasks/move_to_point.h"
#include "game/match/ai/tasks/movement.h"
#include "game/match/ai/tasks/range_attack.h"
#include "game/match/ai/tasks/select_point_to_move.h"
#include "game/match/bots/patrol_path.h"

namespace {

// The fold over the comma calls AddTask once per type, from left to right.
template <class... Tasks>
void Add() {
  (TreeTypes::AddTask<Tasks>(), ...);
}

}

// A new task class must be added to one of these lists. The grouping is only for the reader, since
// each type gets the same call.
void AddTreeTasks() {
  Add<IsAlive, IsCanMove, IsCanPatrol, IsCanShoot, IsEnemyFinded, IsHaveTarget, IsInFear, IsInStun,
      IsMoveOrderRecieved, IsTargetClearlyVisible, AnimatorMovementCheck, CheckEnemy, SeesEnemy,
      IsEnemyOutOfReach>();
  Add<GetNearPoint, GetPatrolPoint, FearPoint, RetreatPoint, SelectPointToMove>();
  Add<MoveToPos, MoveToEnemy, MovementWait, MoveToPoint>();
  Add<RangeAttack, GrenadeAttack, MorkinMoveToEnemy, MeleeMorkinAttack, BossCorranAttack, MeleeAttack>();
}
