// Patrol routes of a level, for bots and monsters without an enemy. Units with the same route share its
// position: each request moves it to the next point.
#pragma once

#include <deque>

#include "engine/scene/scene_object.h"

class PatrolPath : public Component {
 public:
  enum class PatrolType { Cycle, PingPong };

  // Set in the level.
  std::vector<Ref<SceneObject>> _pathPoints;
  PatrolType _patrolType = PatrolType::Cycle;
  float _minWaitTime = 2, _maxWaitTime = 4;  // seconds at a point

  const std::vector<Ref<SceneObject>>& PathPoints() const { return _pathPoints; }
  float MinWaitTime() const { return _minWaitTime; }
  float MaxWaitTime() const { return _maxWaitTime; }

  SceneObject* GetNextPoint();  // starts with the second point; null without points

 protected:
  void WhenCreated() override;

 private:
  int NextPoint();

  int _currentPointIndex = 0;
  bool _reverse = false;
};

// Returns its nodes one by one: in a loop, or once and then always the last one.
class PatrolPathHolder : public Component {
 public:
  std::vector<Ref<SceneObject>> _pathNodes;  // set in the level
  bool endlessPath = true;

  void SetPath(std::vector<Ref<SceneObject>> nodes);  // restarts; an empty list continues the old route
  void RecalculatePath();
  SceneObject* GetNextPathPoint();  // null if there is none
  bool IsEmpty() const;             // also true while inactive

 protected:
  void WhenEnabled() override { RecalculatePath(); }

 private:
  std::deque<Ref<SceneObject>> _pathNodesStack;  // the next nodes
};
