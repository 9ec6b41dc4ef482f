// Shared by all tasks in the trees of bots and monsters. They access their unit only through the blackboard.
#pragma once

#include "engine/base/fields.h"
#include "engine/trees/task.h"
#include "game/match/ai/tree_variables.h"
#include "game/match/bots/blackboard.h"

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
  bool LeapsOverLink();  // starts a jump if the agent is at a link; then wait while IsJumping()
  bool LeapsToEnemy();   // the same, unless the enemy is coming across the link
  bool HasFreeLine(float reach) const;  // true if nothing blocks the line to the enemy within this distance
  void FaceEnemy() const;               // turns the unit, but only around the vertical axis
  void PutBladeAway() const;            // ends a bot's attack with a blade
  void CrawlWhereNeeded() const;        // makes a monster crawl, except on areas with kWalkedOn
  void Strike(bool strikes) const;      // shows a monster's blows in all games
};
