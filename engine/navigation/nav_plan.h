// Searches on a navigation mesh.
#pragma once

#include <recastnavigation/DetourNavMeshQuery.h>

#include "engine/base/math.h"

struct NavPlace {
  Vec3 position{0};
  dtPolyRef polygon = 0;
};

const dtQueryFilter& FilterFor(std::uint32_t areas);  // good until the next call

std::optional<NavPlace> NearestPolygon(const dtNavMeshQuery& query, Vec3 point, float within,
                                       std::uint32_t areas);

// The polygons from a place to a goal, or to the point nearest to it that can be reached.
struct NavPlan {
  static constexpr int kMostPolygons = 512;
  std::array<dtPolyRef, kMostPolygons> polygons;
  int count = 0;
  Vec3 end{0};
};
const NavPlan* PlanPath(const dtNavMeshQuery& query, const NavPlace& from, Vec3 goal,
                        std::uint32_t areas);  // good until the next call; none without any ground
