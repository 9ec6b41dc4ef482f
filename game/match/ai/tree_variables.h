// The types of variables that only the behaviour trees of matches use. Tree files contain their names.
#pragma once

#include "engine/physics/character_mover.h"
#include "engine/trees/shared_variable.h"
#include "game/match/ai/cover_system.h"
#include "game/match/ai/unit_controller.h"
#include "game/match/ai/view_area_trigger.h"
#include "game/match/bots/blackboard.h"
#include "game/match/bots/patrol_path.h"

enum class SelectMoveTargetType {
  None,
  Point,
  Position,
  PatrolPoint,
  MeleeAttackPoint,
  RangeAttackPoint,
  StepBackPoint,
  RetreatPoint,
  ObstacleAvoid,
  FearPoint
};

class BehaviorDataHolderSharedVariable : public SharedVariableOf<std::shared_ptr<BehaviorDataHolder>> {};
class CoverNodesVar : public SharedVariableOf<Ref<CoverNode>> {};
class IDestructibleSharedVariable : public SharedVariableOf<Ref<IDestructible>> {};
class MoveTargetTypeSharedVariable : public SharedVariableOf<SelectMoveTargetType> {};
class PathHolderVar : public SharedVariableOf<Ref<PatrolPathHolder>> {};
class UnitControllerVar : public SharedVariableOf<Ref<CharacterMover>> {};
class ViewAreaTriggerVar : public SharedVariableOf<Ref<ViewAreaTrigger>> {};

void AddTreeVariables();  // call this before loading the first tree
