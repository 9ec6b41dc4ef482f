// Chooses whom a bot or monster attacks: when the task starts, the nearest enemy, even if it is hidden. If
// there is none, the last target stays while it is alive.
#pragma once

#include "game/match/ai/tasks/unit_task.h"

class CheckEnemy : public UnitCondition {
 public:
  struct TransformDistance {
    Ref<SceneObject> Transform;
    float Distance = -1;  // metres
  };

 protected:
  void WhenStarted() override;
  TaskResult EachTick() override { return Enemy().Exist() ? TaskResult::Success : TaskResult::Failure; }

 private:
  TransformDistance FindTarget(const std::vector<BehaviorData::Candidate>& candidates) const;
  bool IsEnemy(const BehaviorData::Candidate& candidate) const;
};
