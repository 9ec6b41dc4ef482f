// Where characters can walk: a mesh baked from the blocks of a level. Destroyed with its scene.
#pragma once

#include "engine/scene/scene_object.h"

class dtNavMesh;
class dtNavMeshQuery;
struct rcPolyMesh;
struct rcPolyMeshDetail;

// The bit of area 0, where all characters can walk. Other areas are open to only some of them.
inline constexpr std::uint32_t kWalkedOn = 1 << 0;

struct NavPoint {
  Vec3 position;
  std::uint32_t area = 0;  // one bit: 1 << the block's area
};
struct NavLink {
  Vec3 start, end;
};

// The nearest point where a character can stand, at most `within` metres away.
std::optional<NavPoint> NearestOnMesh(Vec3 point, float within, std::uint32_t areas = ~0u);

// Whether a character can get from one place to another, including by jumping.
bool CanWalk(Vec3 from, Vec3 to, std::uint32_t areas = ~0u);

// The input for baking a mesh.
struct NavBlock {
  Vec3 centre{0}, size{1};
  Quat rotation = kNoTurn;
  int area = 0;  // 0 to 15; -1: an obstacle on which nobody walks
};
struct NavJump {
  Vec3 from{0}, to{0};
  bool bothWays = false;
};

class NavMesh : public Component {
 public:
  ~NavMesh() override;

  // Replaces the mesh. Returns the indices of the jumps that were left out because one end isn't on the mesh.
  std::vector<std::size_t> Bake(const std::vector<NavBlock>& blocks, const std::vector<NavJump>& jumps = {});

  // The newest mesh on an active object, or null.
  static NavMesh* Current();

  // For agents. Null before a mesh has been baked.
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
