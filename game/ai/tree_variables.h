// The match's own kinds of variables in behaviour trees. Tree files name them.
#pragma once

#include "engine/trees/shared_variable.h"

// Declared ahead only: the variables below hold these classes through Ref or shared_ptr.
class BehaviorDataHolder;
class CharacterMover;
class CoverNode;
class IDestructible;
class PatrolPathHolder;
class ViewAreaTrigger;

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

// Own classes instead of aliases, so that each kind registers under its own type. The blackboard
// is held by shared_ptr and scene parts by Ref.
class BehaviorDataHolderSharedVariable : public SharedVariableOf<std::shared_ptr<BehaviorDataHolder>> {};
class CoverNodesVar : public SharedVariableOf<Ref<CoverNode>> {};
class IDestructibleSharedVariable : public SharedVariableOf<Ref<IDestructible>> {};
class MoveTargetTypeSharedVariable : public SharedVariableOf<SelectMoveTargetType> {};
class PathHolderVar : public SharedVariableOf<Ref<PatrolPathHolder>> {};
// Holds a CharacterMover, not a UnitController as the name suggests.
class UnitControllerVar : public SharedVariableOf<Ref<CharacterMover>> {};
class ViewAreaTriggerVar : public SharedVariableOf<Ref<ViewAreaTrigger>> {};

void AddTreeVariables();  // before the first tree is loaded
