/*
 * Picks the next point of a patrol route in one of two ways: PatrolPath moves an index along its
 * list, and PatrolPathHolder takes nodes from a queue.
 */
#include "game/match/bots/patrol_path.h"

#include "engine/base/log.h"

void PatrolPath::WhenCreated() {
  if (_pathPoints.size() <= 1) Log::Warning("Path is short");
  _currentPointIndex = 0;
}

// With three points, Cycle gives 1, 2, 0, 1 and PingPong gives 1, 2, 1, 0, 1.
int PatrolPath::NextPoint() {
  const int count = static_cast<int>(_pathPoints.size());
  _currentPointIndex += _reverse ? -1 : 1;
  if (_currentPointIndex >= count) {
    _reverse = _patrolType == PatrolType::PingPong;
    _currentPointIndex = _reverse ? count - 2 : 0;
  } else if (_currentPointIndex < 0) {
    _reverse = false;
    _currentPointIndex = 1;
  }
  return _currentPointIndex;
}

SceneObject* PatrolPath::GetNextPoint() {
  if (_pathPoints.empty()) return nullptr;
  // A single point bypasses NextPoint, where PingPong would turn back to index -1.
  return _pathPoints[_pathPoints.size() == 1 ? 0 : NextPoint()].Get();
}

void PatrolPathHolder::SetPath(std::vector<Ref<SceneObject>> nodes) {
  _pathNodes = std::move(nodes);
  RecalculatePath();
}

void PatrolPathHolder::RecalculatePath() {
  if (_pathNodes.empty()) return;
  _pathNodesStack.assign(_pathNodes.begin(), _pathNodes.end());
  std::erase(_pathNodesStack, nullptr);
}

SceneObject* PatrolPathHolder::GetNextPathPoint() {
  if (_pathNodesStack.empty()) {
    Log::Write("<color=red>PatrolPathHolder not enabled or have 0 nodes</color>");
    return nullptr;
  }
  const Ref<SceneObject> next = _pathNodesStack.front();
  // The last node is never removed, so the queue can't run empty here. Nodes A and B give A, B, A
  // if endless, otherwise A, B, B.
  if (endlessPath) _pathNodesStack.push_back(next);
  if (_pathNodesStack.size() > 1) _pathNodesStack.pop_front();
  return next.Get();
}

bool PatrolPathHolder::IsEmpty() const {
  return _pathNodes.empty() || !Owner().Active();
}
