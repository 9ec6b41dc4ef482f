// The routes that a level gives to opponents who have nobody to fight. Whoever asks moves the route on, for
// all that share it.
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

  SceneObject* GetNextPoint();  // first the route's second; none without points

 protected:
  void WhenCreated() override;

 private:
  int NextPoint();

  int _currentPointIndex = 0;
  bool _reverse = false;
};

// Hands its nodes out one by one: in a loop, or once, and then the last one for ever.
class PatrolPathHolder : public Component {
 public:
  std::vector<Ref<SceneObject>> _pathNodes;  // set in the level
  bool endlessPath = true;

  void SetPath(std::vector<Ref<SceneObject>> nodes);  // and starts anew; an empty route leaves the old one
  void RecalculatePath();
  SceneObject* GetNextPathPoint();  // or none
  bool IsEmpty() const;             // also while it is inactive

 protected:
  void WhenEnabled() override { RecalculatePath(); }

 private:
  std::deque<Ref<SceneObject>> _pathNodesStack;  // still to be handed out
};
