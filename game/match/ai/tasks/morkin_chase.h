// How a monster reaches its target: slowly in the first waves, and later with sprints. At medium distance, it
// may jump aside, past the target or onto it.
#pragma once

#include "game/match/ai/tasks/morkin_attack.h"

class MorkinMoveToEnemy : public MorkinAttack {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  void Approach(float distance);
  void Run(float speed);
  bool Leaps();  // true if it starts a jump or goes to a wall
  bool GoesToWall();
  bool LeapAround();
  bool AimJump(Vec3 jump);
  void Begin(float speed, float acceleration);
  void EndLeap();
  Routine CheckGounded();

  // A tree keeps these values when another monster gets it.
  bool isDrift = false;        // a jump is in progress
  bool isGoWall = false;       // the monster is going to a wall
  Ref<SceneObject> lastWall_;  // never chosen twice in a row, or the monster would stay there
  RoutineHandle landing_;
};
