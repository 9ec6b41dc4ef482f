// What all tasks of an opponent's tree have in common: they know their unit from the blackboard alone.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"
#include "game/ai/blackboard.h"
#include "game/ai/tree_variables.h"

template <std::derived_from<TreeTask> Kind>
class UnitTask : public Kind {
 public:
  std::shared_ptr<BehaviorDataHolderSharedVariable> dataHolder;
  FIELDS(UnitTask, dataHolder)

 protected:
  BehaviorData::GameVars& Match() const { return dataHolder->Value()->GameVars; }
  BehaviorData::Unit& Me() const { return dataHolder->Value()->Me; }
  BehaviorData::Enemy& Enemy() const { return dataHolder->Value()->Enemy; }
};

using UnitCondition = UnitTask<Condition>;

class UnitAction : public UnitTask<Action> {
 protected:
  bool LeapsOverLink();       // begins to when the agent stands at one; the task then waits for IsJumping()
  void FaceEnemy() const;     // turns the unit towards him, about the vertical only
  void PutBladeAway() const;  // of a bot that is still stabbing
  void CrawlWhereNeeded() const;    // monsters do, on all but the first area of the ground
  void Strike(bool strikes) const;  // a monster's arms; others see it, too
};
