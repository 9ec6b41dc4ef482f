/*
 * Collects the scene's cover once, then chooses a piece for a unit by scoring each with squared
 * distances, where the lowest score wins. The chosen CoverNode hands out its places in two
 * independent ways: reserved through _occupiedPoints, or as a path through curPoint. A reservation
 * lasts until ReleasePoint is called, and walking the path neither makes nor frees one.
 */
#include "game/match/ai/cover_system.h"

#include "engine/base/random.h"

// --- one piece of cover ---

float CoverNode::GetDamageRatio() const {
  // A hit of 50 against a unit behind high cover keeps 50 * 0.4 = 20.
  switch (_type) {
    case CoverType::Low:
      return 0.8f;
    case CoverType::Medium:
      return 0.6f;
    case CoverType::High:
      return 0.4f;
    case CoverType::None:
      return 1;
  }
  // Reached only by a value outside the enumeration, which counts as no cover.
  return 1;
}

SceneObject* CoverNode::GetControlPoint(const SceneObject* target) {
  if (_coverPoints.empty())
    Log::Warning("ShelterController: controllPoints is null or count of controlPoints is 0");
  if (!target) return nullptr;
  SceneObject* farthest = nullptr;
  float best = 0;
  for (const Ref<SceneObject>& point : _coverPoints) {
    if (!point || std::ranges::find(_occupiedPoints, point) != _occupiedPoints.end()) continue;
    const float distance = Distance(point->Position(), target->Position());
    // The strict comparison lets the earlier place win a tie: of free places at 4, 9 and 9 metres,
    // the first one at 9 is reserved.
    if (distance > best) best = distance, farthest = point.Get();
  }
  if (farthest) _occupiedPoints.emplace_back(farthest);
  return farthest;
}
void CoverNode::ReleasePoint(const SceneObject& point) {
  std::erase_if(_occupiedPoints, [&](const Ref<SceneObject>& each) { return each.Get() == &point; });
}

SceneObject* CoverNode::GetNextPathPoint() {
  if (_coverPoints.empty()) return nullptr;
  // Advances before reading, so a new node with three places returns those with the indices 1, 2,
  // 0 and so on.
  curPoint = (curPoint + 1) % _coverPoints.size();
  return _coverPoints[curPoint].Get();
}
SceneObject* CoverNode::GetNextPathPoint(Vec3 position) {
  // No distance is as small as -1, so nothing counts as within the radius and the nearest place is
  // returned.
  return GetNextPathPoint(position, -1);
}
SceneObject* CoverNode::GetNextPathPoint(Vec3 position, float radius) {
  std::vector<std::size_t> within;
  float best = kInfinity;
  for (std::size_t i = 0; i < _coverPoints.size(); ++i) {
    if (!_coverPoints[i]) continue;
    const float distance = Distance(_coverPoints[i]->Position(), position);
    // Setting curPoint here lets the overload without arguments continue the path from this place.
    if (distance < best) best = distance, curPoint = i;
    if (distance <= radius) within.push_back(i);
  }
  if (best == kInfinity) return nullptr;
  // Replaces the nearest place by a random one. If none lies within the radius, the nearest stays
  // chosen, however far away it is.
  if (!within.empty()) curPoint = Random::Shared().Pick(within);
  return _coverPoints[curPoint].Get();
}

// --- all cover of the scene ---

void CoverSystem::OnCreate() {
  for (CoverNode* node : FindAll<CoverNode>()) _nodes.emplace_back(node);
}

namespace {

float Squared(const SceneObject& one, const SceneObject& other) {
  const Vec3 way = one.Position() - other.Position();
  return glm::dot(way, way);
}

// Returns the node with the lowest score. Nodes without a score are ignored.
template <class Score>
CoverNode* Best(const std::vector<Ref<CoverNode>>& nodes, Score scoreOf) {
  CoverNode* best = nullptr;
  float lowest = kInfinity;
  for (const Ref<CoverNode>& node : nodes) {
    const std::optional<float> score = node ? scoreOf(node->Owner()) : std::nullopt;
    if (score && *score < lowest) lowest = *score, best = node.Get();
  }
  return best;
}

}

CoverNode* CoverSystem::GetOptimalNode(const SceneObject& base, const SceneObject* target,
                                       float optimalDistance) const {
  if (!target) return nullptr;
  return Best(_nodes, [&](const SceneObject& node) -> std::optional<float> {
    const float toTarget = Squared(node, *target);
    // Compares squares, which spares the square root.
    if (toTarget > optimalDistance * optimalDistance) return {};
    // With a limit of 10, a node 3 metres from the unit and 8 from the target scores 9 - 64 = -55.
    // It beats one at 2 and 5 metres, which scores 4 - 25 = -21.
    return Squared(node, base) - toTarget;
  });
}

CoverNode* CoverSystem::GetNearestNode(const SceneObject& base, const SceneObject* target,
                                       float distance) const {
  if (!target) return nullptr;
  return Best(_nodes, [&](const SceneObject& node) -> std::optional<float> {
    if (Squared(node, base) > distance * distance) return {};
    // Negated because the lowest score wins: 9 metres from the target give -81 and beat 6 metres
    // with -36.
    return -Squared(node, *target);
  });
}
