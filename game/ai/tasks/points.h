// Where an opponent is to go next. These tasks place a marker; MoveToPos walks there.
#pragma once

#include "game/ai/tasks/unit_task.h"

class PointTask : public UnitCondition {
 protected:
  SceneObject& Marker();  // each unit has one, by its name: a tree serves one unit after another
  void SendTo(Vec3 place);
  // On the ground, at most as far away as the unit patrols; where it was sent last if there is none.
  void SendToRandomPlace(Vec3 around);
  void TakePatrolPace() const;

 private:
  std::string markedUnit_;
  Ref<SceneObject> tmpGO;
};

class GetNearPoint : public PointTask {
 protected:
  void WhenStarted() override;
};

// Only once the last place has been reached, and then it reloads. Along the level's route if there is one.
class GetPatrolPoint : public PointTask {
 protected:
  void WhenStarted() override;
};

class FearPoint : public PointTask {  // away from the enemy
 protected:
  void WhenStarted() override;
};
class RetreatPoint : public PointTask {  // along the level's route, or nowhere
 protected:
  void WhenStarted() override;
};
