// Searches on a navigation mesh.
#pragma once

#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/base/math.h"

struct NavPlace {
  Vec3 position{0};
  dtPolyRef polygon = 0;
};

const dtQueryFilter& FilterFor(std::uint32_t areas);  // valid until the next call

std::optional<NavPlace> NearestPolygon(const dtNavMeshQuery& query, Vec3 point, float within,
                                       std::uint32_t areas);

// The polygons from a place to a goal, or to the nearest point that can be reached.
struct NavPlan {
  static constexpr int kMostPolygons = 512;
  std::array<dtPolyRef, kMostPolygons> polygons;
  int count = 0;
  Vec3 end{0};
};
// Null if there is no ground. The result is valid until the next call.
const NavPlan* PlanPath(const dtNavMeshQuery& query, const NavPlace& from, Vec3 goal, std::uint32_t areas);
