// How a monster gets at its target: slow in the first waves, later with sprints, and at middle distance with
// leaps aside, past him or onto him.
#pragma once

#include "game/ai/tasks/morkin_attack.h"

class MorkinMoveToEnemy : public MorkinAttack {
 protected:
  void WhenStarted() override;
  TaskResult EachTick() override;

 private:
  void Approach(float distance);
  void Run(float speed);
  bool Leaps();  // whether it decides to
  bool GoesToWall();
  void LeapAround();
  void Begin(float speed, float acceleration);
  void EndLeap();
  Routine CheckGounded();

  // A tree keeps these for the next monster.
  bool isDrift = false;        // a leap is under way
  bool isGoWall = false;       // it is on its way to a wall
  Ref<SceneObject> lastWall_;  // never twice running, or it would linger there
  RoutineHandle landing_;
};
