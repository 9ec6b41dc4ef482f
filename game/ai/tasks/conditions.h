// The questions at which an opponent's tree branches.
#pragma once

#include "game/ai/tasks/unit_task.h"

// Asked anew in each tick; succeeds when it holds.
class UnitTest : public UnitCondition {
 protected:
  virtual bool Holds() const = 0;

 private:
  TaskResult EachTick() final { return Holds() ? TaskResult::Success : TaskResult::Failure; }
};

class IsAlive : public UnitTest {
  bool Holds() const override { return !Me().IsDead(); }
};
class IsCanMove : public UnitTest {
  bool Holds() const override { return Me().MovementSettings.CanMove; }
};
class IsCanPatrol : public UnitTest {
  bool Holds() const override { return Me().MovementSettings.CanPatrol; }
};
class IsCanShoot : public UnitTest {
  bool Holds() const override { return Me().AttackSettings.CanShoot; }
};
class IsEnemyFinded : public UnitTest {
  bool Holds() const override { return Enemy().Exist(); }
};
class IsHaveTarget : public UnitTest {  // a place to go to
  bool Holds() const override { return bool(Me().MovementSettings.Target); }
};
class IsInFear : public UnitTest {
  bool Holds() const override { return Me().Effects.InFear; }
};
class IsInStun : public UnitTest {
  bool Holds() const override { return Me().Effects.InStun; }
};
class IsMoveOrderRecieved : public UnitTest {  // and sets the pace for it
  bool Holds() const override;
};
class IsTargetClearlyVisible : public UnitTest {  // never to who fights at range
  bool Holds() const override;
};

// Waits for the end of a stun, then fails.
class AnimatorMovementCheck : public UnitAction {
 protected:
  TaskResult EachTick() override { return Me().Effects.InStun ? TaskResult::Running : TaskResult::Failure; }
};

// Chooses the nearest enemy, seen or not, when it starts. Without one the last target stays, while he lives.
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
