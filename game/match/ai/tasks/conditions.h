// The conditions in the behaviour trees of bots and monsters.
#pragma once

#include "game/match/ai/tasks/unit_task.h"

// Checked again in each tick. Succeeds if Holds() is true.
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
class IsHaveTarget : public UnitTest {  // has a destination
  bool Holds() const override { return bool(Me().MovementSettings.Target); }
};
class IsInFear : public UnitTest {
  bool Holds() const override { return Me().Effects.InFear; }
};
class IsInStun : public UnitTest {
  bool Holds() const override { return Me().Effects.InStun; }
};
class IsMoveOrderRecieved : public UnitTest {  // also sets the speed for it
  bool Holds() const override;
};
class IsTargetClearlyVisible : public UnitTest {  // always false for units that attack from a distance
  bool Holds() const override;
};

// Waits for the end of a stun, then fails.
class AnimatorMovementCheck : public UnitAction {
 protected:
  TaskResult EachTick() override { return Me().Effects.InStun ? TaskResult::Running : TaskResult::Failure; }
};

class SeesEnemy : public UnitAction {  // nothing blocks the line to it, and it is within LookRange
 protected:
  TaskResult EachTick() override;
};

class IsEnemyOutOfReach : public UnitAction {  // it is hidden, and the path towards it ends here
 protected:
  TaskResult EachTick() override;
};
