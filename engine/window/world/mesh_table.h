// The triangles of all meshes in use, in one table, so that a single draw call can draw them all.
//
// Meshes are divided into groups of six quads, as many as a box has. The last group is filled up with empty
// quads.
#pragma once

#include "engine/window/gpu/gpu_table.h"
#include "engine/window/world/mesh_quads.h"

class MeshTable {
 public:
  static constexpr int kQuadsOfGroup = 6, kCornersOfGroup = 4 * kQuadsOfGroup,
                       kTrianglesOfGroup = 2 * kQuadsOfGroup;

  struct Place {
    int first = 0, count = 0;  // in groups
  };
  Place PlaceOf(const Mesh& mesh);  // adds a mesh that is new or has changed
  // Whether all triangles of a group show their backs to a place in the mesh's space.
  bool FacesAway(int group, Vec3 from) const;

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
  struct Plane {  // of a triangle
    Vec3 normal{0};
    float height = 0;
    bool IsAbove(Vec3 place) const { return glm::dot(normal, place) <= height; }
  };
  void Write(const Mesh& mesh, const std::vector<MeshQuad>& quads, Place place);
  void FindPlanes(Range range);

  GpuTable table_{GL_RGBA32UI};
  std::vector<Corner> corners_;
  std::vector<Plane> planes_;   // two for each quad
  std::vector<Range> changed_;  // since they were last copied to the graphics card
  std::size_t room_ = 0;        // corners for which the graphics card has memory
  std::unordered_map<const Mesh*, Entry> entries_;
  std::size_t wanted_ = 0;  // corners in use after everything was last discarded and added again
  bool afresh_ = true;
};
