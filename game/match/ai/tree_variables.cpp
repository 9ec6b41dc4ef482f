/*
 * Registers each variable type of the header with TreeTypes; a type added there needs a line here,
 * too.
 */
#include "game/match/ai/tree_variables.h"

#include "engine/trees/tree_file.h"

void AddTreeVariables() {
  TreeTypes::AddVariable<BehaviorDataHolderSharedVariable>();
  TreeTypes::AddVariable<CoverNodesVar>();
  TreeTypes::AddVariable<IDestructibleSharedVariable>();
  TreeTypes::AddVariable<MoveTargetTypeSharedVariable>();
  TreeTypes::AddVariable<PathHolderVar>();
  TreeTypes::AddVariable<UnitControllerVar>();
  TreeTypes::AddVariable<ViewAreaTriggerVar>();
}
