/*
 * Registers with TreeTypes each kind of variable that the header declares, so that a tree file can
 * name it. A new kind needs its own line here as well.
 */
#include "game/ai/tree_variables.h"

#include "engine/physics/character_mover.h"
#include "engine/trees/tree_file.h"
#include "game/ai/blackboard.h"
#include "game/ai/patrol_path.h"
#include "game/ai/unit_controller.h"
#include "game/ai/view_area_trigger.h"

void AddTreeVariables() {
  TreeTypes::AddVariable<BehaviorDataHolderSharedVariable>();
  TreeTypes::AddVariable<CoverNodesVar>();
  TreeTypes::AddVariable<IDestructibleSharedVariable>();
  TreeTypes::AddVariable<MoveTargetTypeSharedVariable>();
  TreeTypes::AddVariable<PathHolderVar>();
  TreeTypes::AddVariable<UnitControllerVar>();
  TreeTypes::AddVariable<ViewAreaTriggerVar>();
}
