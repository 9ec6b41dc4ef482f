// The triangles of all meshes in use, in one table, so that a single draw call can draw them all.
//
// Meshes are divided into groups of twelve triangles, as many as a box has. The last group is filled up with
// empty triangles.
#pragma once

#include "engine/picture/mesh.h"
#include "engine/window/gpu_table.h"

class MeshTable {
 public:
  static constexpr int kCornersOfGroup = 36;

  struct Place {
    int first = 0, count = 0;  // in groups
  };
  Place PlaceOf(const Mesh& mesh);  // adds a mesh that is new or has changed

  void BeginFrame();  // discards everything once most of it is no longer used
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
    int room = 0;  // in groups; may be more than it uses
  };
  struct Range {
    std::size_t first = 0, end = 0;  // in corners
  };
  void Write(const Mesh& mesh, Place place);

  GpuTable table_{GL_RGBA32UI};
  std::vector<Corner> corners_;
  std::vector<Range> changed_;  // since they were last copied to the graphics card
  std::size_t room_ = 0;        // corners for which the graphics card has memory
  std::unordered_map<const Mesh*, Entry> entries_;
  std::size_t wanted_ = 0;  // corners in use after everything was last discarded and added again
  bool afresh_ = true;
};
