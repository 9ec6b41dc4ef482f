// Where figures can walk: a mesh baked from a level's blocks. It goes with its scene.
#pragma once

#include "engine/scene/scene_object.h"

class dtNavMesh;
class dtNavMeshQuery;
struct rcPolyMesh;
struct rcPolyMeshDetail;

// The blocks' first area: everybody walks there, and only some on the others.
inline constexpr std::uint32_t kWalkedOn = 1 << 0;

struct NavPoint {
  Vec3 position;
  std::uint32_t area = 0;  // one bit: 1 << the block's area
};
struct NavLink {
  Vec3 start, end;
};

// The nearest point that a figure may stand on, at most `within` metres away.
std::optional<NavPoint> NearestOnMesh(Vec3 point, float within, std::uint32_t areas = ~0u);

// Whether a figure finds a way from one place to another, jumps included.
bool CanWalk(Vec3 from, Vec3 to, std::uint32_t areas = ~0u);

// What a mesh is baked from.
struct NavBlock {
  Vec3 centre{0}, size{1};
  Quat rotation = kNoTurn;
  int area = 0;  // 0 to 15; -1: it stands in the way, but nobody walks on it
};
struct NavJump {
  Vec3 from{0}, to{0};
  bool bothWays = false;
};

class NavMesh : public Component {
 public:
  ~NavMesh() override;

  // Replaces the mesh. Gives the numbers of the jumps that were left out, since an end lies off the mesh.
  std::vector<std::size_t> Bake(const std::vector<NavBlock>& blocks, const std::vector<NavJump>& jumps = {});

  // The newest one on an active object, or none.
  static NavMesh* Current();

  // For agents. None before a mesh was baked.
  dtNavMeshQuery* Query() const { return query_.get(); }

 private:
  struct Free {
    void operator()(dtNavMesh* mesh) const;
    void operator()(dtNavMeshQuery* query) const;
  };
  bool Load(const rcPolyMesh& polygons, const rcPolyMeshDetail& heights, const std::vector<NavJump>& jumps);

  std::unique_ptr<dtNavMesh, Free> mesh_;
  std::unique_ptr<dtNavMeshQuery, Free> query_;
};
