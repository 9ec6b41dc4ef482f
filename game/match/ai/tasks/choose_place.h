// Tasks that choose where a bot or monster goes next. They place a marker there, and MoveToPos walks to it.
#pragma once

#include "game/match/ai/tasks/unit_task.h"

class PointTask : public UnitCondition {
 protected:
  SceneObject& Marker();  // each unit has its own, found by name, because units take turns using a tree
  SceneObject& EyesAt(const SceneObject& place);  // an object at eye level there, to look at
  void SendTo(Vec3 place);
  // Chooses a place on the ground, at most RandomPatrolRadius away. If there is none, keeps the last place.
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

// Chooses the next place to patrol, but only after the last one was reached. Follows the level's route if
// there is one. Also shows the unit reloading.
class GetPatrolPoint : public PointTask {
 protected:
  void WhenStarted() override;
};

class FearPoint : public PointTask {  // a step to one side, around the enemy, which stays in sight
 protected:
  void WhenStarted() override;

 private:
  bool IsDirectWay(Vec3 place);
  bool SeesEnemyFrom(Vec3 place) const;
};
class RetreatPoint : public PointTask {  // along the level's route; without one, the unit stays
 protected:
  void WhenStarted() override;
};
