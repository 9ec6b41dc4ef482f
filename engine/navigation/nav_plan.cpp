/*
 * Finds ground near a point and plans paths over the polygons of a Detour mesh. PlanPath looks up
 * the goal's polygon, searches for a path to it and, if it can't be reached, turns to the nearest
 * place that the search did reach. FilterFor and PlanPath return static objects that the next call
 * overwrites, so they must not be used from several threads at once.
 */
#include "engine/navigation/nav_plan.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNode.h>

#include "engine/base/log.h"

namespace {

// Metres around a goal to search for ground. The second value is for when the first finds none.
constexpr float kUsualReach = 4, kWholeLevel = 1000;

bool IsLink(const dtNavMeshQuery& query, dtPolyRef polygon) {
  return query.getAttachedNavMesh()->getOffMeshConnectionByRef(polygon) != nullptr;
}

// After a failed search, its nodes are all the polygons that can be reached. Returns the nearest point on
// them.
NavPlace NearestReached(const dtNavMeshQuery& query, const NavPlace& from, Vec3 goal) {
  NavPlace best = from;
  float shortest = kInfinity;
  const dtNodePool& nodes = *query.getNodePool();
  // Detour numbers its nodes from 1; 0 stands for no node.
  for (int i = 1; i <= nodes.getNodeCount(); ++i) {
    const dtNode& node = *nodes.getNodeAtIdx(static_cast<unsigned>(i));
    // getPathFromDijkstraSearch only accepts closed nodes. Jumps are skipped because a path
    // mustn't end in the middle of one.
    if (!(node.flags & DT_NODE_CLOSED) || IsLink(query, node.id)) continue;
    Vec3 nearest;
    bool over = false;
    if (dtStatusFailed(query.closestPointOnPoly(node.id, &goal.x, &nearest.x, &over))) continue;
    const float distance = Distance(nearest, goal);
    if (distance < shortest) shortest = distance, best = {nearest, node.id};
  }
  return best;
}

}

const dtQueryFilter& FilterFor(std::uint32_t areas) {
  static dtQueryFilter filter;
  filter.setIncludeFlags(static_cast<std::uint16_t>(areas));
  return filter;
}

std::optional<NavPlace> NearestPolygon(const dtNavMeshQuery& query, Vec3 point, float within,
                                       std::uint32_t areas) {
  if (!IsFinite(point)) Log::Warning("Can't search for ground near a point that isn't finite");
  if (!IsFinite(point) || !(within > 0)) return {};
  const Vec3 reach{std::min(within, kWholeLevel)};
  NavPlace found;
  query.findNearestPoly(&point.x, &reach.x, &FilterFor(areas), &found.polygon, &found.position.x);
  // The search covers a box, whose corners are cut off here: with a limit of 0.5 m, ground 0.4 m
  // aside and 0.4 m below is in the box but 0.57 m away.
  if (!found.polygon || Distance(found.position, point) > within) return {};
  return found;
}

const NavPlan* PlanPath(const dtNavMeshQuery& query, const NavPlace& from, Vec3 goal, std::uint32_t areas) {
  static NavPlan plan;
  auto target = NearestPolygon(query, goal, kUsualReach, areas);
  if (!target) target = NearestPolygon(query, goal, kInfinity, areas);
  if (!target) return nullptr;

  const dtQueryFilter& filter = FilterFor(areas);
  const dtStatus status = query.findPath(from.polygon, target->polygon, &from.position.x, &target->position.x,
                                         &filter, plan.polygons.data(), &plan.count, NavPlan::kMostPolygons);
  if (dtStatusFailed(status) || plan.count == 0) return nullptr;
  if (dtStatusDetail(status, DT_PARTIAL_RESULT)) {
    // Both calls read the nodes that findPath left in the query, so no other search may run on it
    // in between.
    target = NearestReached(query, from, goal);
    query.getPathFromDijkstraSearch(target->polygon, plan.polygons.data(), &plan.count,
                                    NavPlan::kMostPolygons);
  }
  plan.end = target->position;
  const dtPolyRef last = plan.polygons[plan.count - 1];
  // A path of more than 512 polygons is cut off. The plan then ends on the last one stored, at its
  // point nearest to the target.
  if (last != target->polygon) query.closestPointOnPoly(last, &target->position.x, &plan.end.x, nullptr);
  return &plan;
}
