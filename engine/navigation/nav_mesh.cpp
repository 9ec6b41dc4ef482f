/*
 * Turns baked polygons and jumps into a Detour mesh and answers questions about ground and
 * reachability on it. Bake loads the mesh without jumps, uses it to find the ground under the ends
 * of each jump, then loads it again with the jumps that fit. A baked mesh enters a static list,
 * from which NearestOnMesh and CanWalk take the newest one on an active object. Without one they
 * return nothing and false.
 */
#include "engine/navigation/nav_mesh.h"

#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include "engine/base/log.h"
#include "engine/navigation/nav_bake.h"
#include "engine/navigation/nav_figure.h"
#include "engine/navigation/nav_plan.h"

namespace {

constexpr int kMostNodes = 4096;    // how many polygons one search may visit
constexpr float kJumpReach = 0.5f;  // metres that the ends of a jump may be away from the mesh
constexpr std::uint16_t kAnyArea = 0xffff;

std::vector<NavMesh*>& Meshes() {
  static std::vector<NavMesh*> meshes;  // in order of baking
  return meshes;
}

// The jumps in the library's format.
struct JumpLists {
  // Two points for each jump, its start and then its end, which Detour reads as six floats in a
  // row.
  std::vector<Vec3> ends;
  std::vector<float> radii;
  // All bits are set, so a jump is open to characters with any area from 0 to 15.
  std::vector<std::uint16_t> flags;
  std::vector<std::uint8_t> areas, directions;
  std::vector<unsigned> ids;

  explicit JumpLists(const std::vector<NavJump>& jumps)
      : radii(jumps.size(), NavFigure::kRadius),
        flags(jumps.size(), kAnyArea),
        areas(jumps.size(), 0),
        ids(jumps.size(), 0) {
    for (const NavJump& jump : jumps) {
      ends.push_back(jump.from);
      ends.push_back(jump.to);
      directions.push_back(jump.bothWays ? DT_OFFMESH_CON_BIDIR : 0);
    }
  }
};

}

void NavMesh::Free::operator()(dtNavMesh* mesh) const {
  dtFreeNavMesh(mesh);
}
void NavMesh::Free::operator()(dtNavMeshQuery* query) const {
  dtFreeNavMeshQuery(query);
}

NavMesh::~NavMesh() {
  std::erase(Meshes(), this);
}

NavMesh* NavMesh::Current() {
  // Bake puts a mesh at the end of the list, so the search runs backwards to find the latest bake
  // first.
  const auto newest = std::find_if(Meshes().rbegin(), Meshes().rend(),
                                   [](const NavMesh* mesh) { return mesh->Owner().Active(); });
  return newest == Meshes().rend() ? nullptr : *newest;
}

bool NavMesh::Load(const rcPolyMesh& polygons, const rcPolyMeshDetail& heights,
                   const std::vector<NavJump>& jumps) {
  const JumpLists lists(jumps);
  dtNavMeshCreateParams params{};
  params.verts = polygons.verts;
  params.vertCount = polygons.nverts;
  params.polys = polygons.polys;
  params.polyAreas = polygons.areas;
  params.polyFlags = polygons.flags;
  params.polyCount = polygons.npolys;
  params.nvp = polygons.nvp;
  params.detailMeshes = heights.meshes;
  params.detailVerts = heights.verts;
  params.detailVertsCount = heights.nverts;
  params.detailTris = heights.tris;
  params.detailTriCount = heights.ntris;
  params.offMeshConVerts = lists.ends.empty() ? nullptr : &lists.ends[0].x;
  params.offMeshConRad = lists.radii.data();
  params.offMeshConFlags = lists.flags.data();
  params.offMeshConAreas = lists.areas.data();
  params.offMeshConDir = lists.directions.data();
  params.offMeshConUserID = lists.ids.data();
  params.offMeshConCount = static_cast<int>(jumps.size());
  std::copy_n(polygons.bmin, 3, params.bmin);
  std::copy_n(polygons.bmax, 3, params.bmax);
  params.walkableHeight = NavFigure::kHeight;
  params.walkableRadius = NavFigure::kRadius;
  params.walkableClimb = NavFigure::kStep;
  params.cs = polygons.cs;
  params.ch = polygons.ch;
  params.buildBvTree = true;

  unsigned char* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&params, &data, &size)) return false;
  mesh_.reset(dtAllocNavMesh());
  // With this flag the mesh owns the data once init succeeds, and frees it itself. After a failure
  // the data is still ours.
  if (dtStatusFailed(mesh_->init(data, size, DT_TILE_FREE_DATA))) {
    dtFree(data);
    return false;
  }
  query_.reset(dtAllocNavMeshQuery());
  // The query keeps a plain pointer to the mesh, so it must be set up again whenever mesh_ is
  // replaced.
  return dtStatusSucceed(query_->init(mesh_.get(), kMostNodes));
}

std::vector<std::size_t> NavMesh::Bake(const std::vector<NavBlock>& blocks,
                                       const std::vector<NavJump>& jumps) {
  // Unlisted first, so that Current can't return this mesh after a failed bake and a second bake
  // doesn't list it twice.
  std::erase(Meshes(), this);
  std::vector<std::size_t> leftOut;
  const NavPolygons polygons = BakePolygons(blocks);
  if (!polygons || !Load(*polygons.flat, *polygons.heights, {})) {
    query_.reset();
    mesh_.reset();
    for (std::size_t i = 0; i < jumps.size(); ++i) leftOut.push_back(i);
    return leftOut;
  }

  // The ends of jumps are moved onto the mesh, so it is loaded without them first.
  std::vector<NavJump> good;
  for (std::size_t i = 0; i < jumps.size(); ++i) {
    // An end up to 0.5 m away is accepted, but Detour only links ends that have ground within the
    // jump's radius of 0.4 m. One that hangs 0.45 m beyond an edge would stay unlinked if it
    // weren't moved to the edge.
    const auto from = NearestPolygon(*query_, jumps[i].from, kJumpReach, kAnyArea);
    const auto to = NearestPolygon(*query_, jumps[i].to, kJumpReach, kAnyArea);
    if (from && to) {
      good.push_back({from->position, to->position, jumps[i].bothWays});
    } else {
      leftOut.push_back(i);
    }
  }
  if (!good.empty()) Load(*polygons.flat, *polygons.heights, good);
  Meshes().push_back(this);
  return leftOut;
}

std::optional<NavPoint> NearestOnMesh(Vec3 point, float within, std::uint32_t areas) {
  const NavMesh* mesh = NavMesh::Current();
  if (!mesh) return {};
  const auto found = NearestPolygon(*mesh->Query(), point, within, areas);
  if (!found) return {};
  std::uint16_t area = 0;
  mesh->Query()->getAttachedNavMesh()->getPolyFlags(found->polygon, &area);
  return NavPoint{found->position, area};
}

bool CanWalk(Vec3 from, Vec3 to, std::uint32_t areas) {
  const NavMesh* mesh = NavMesh::Current();
  if (!mesh) return false;
  const auto start = NearestPolygon(*mesh->Query(), from, kJumpReach, areas);
  const auto goal = NearestPolygon(*mesh->Query(), to, kJumpReach, areas);
  if (!start || !goal) return false;
  const NavPlan* plan = PlanPath(*mesh->Query(), *start, goal->position, areas);
  // PlanPath also returns a plan for a goal out of reach; it ends at the nearest point that can be
  // reached. If a gap keeps that point 2 m from the goal, the answer is false.
  return plan && Distance(plan->end, goal->position) < 0.1f;
}
