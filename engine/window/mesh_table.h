// The triangles of all meshes in use, in one table, so that one draw call can show them all.
//
// A mesh is cut into groups of twelve triangles, as many as a box has. The last group is filled up with empty
// ones.
#pragma once

#include "engine/picture/mesh.h"
#include "engine/window/gpu_table.h"

class MeshTable {
 public:
  static constexpr int kCornersOfGroup = 36;

  struct Place {
    int first = 0, count = 0;  // groups
  };
  Place PlaceOf(const Mesh& mesh);  // takes it in when it is new or has changed

  void BeginFrame();  // forgets everything once most of it is no longer asked for
  void Use(int unit);

 private:
  struct Corner {
    Vec3 point{0};
    std::uint32_t color = 0;
    Vec3 normal{0};
    std::uint32_t bone = 0;
  };
  struct Entry {
    std::uint64_t version = 0;
    Place place;
    int room = 0;  // groups
  };
  struct Range {
    std::size_t first = 0, end = 0;  // corners
  };
  void Write(const Mesh& mesh, Place place);

  GpuTable table_{GL_RGBA32UI};
  std::vector<Corner> corners_;
  std::vector<Range> changed_;  // since the card last got them
  std::size_t room_ = 0;        // corners that the card has a place for
  std::unordered_map<const Mesh*, Entry> entries_;
  std::size_t wanted_ = 0;  // corners in use when everything was last taken in afresh
  bool afresh_ = true;
};
