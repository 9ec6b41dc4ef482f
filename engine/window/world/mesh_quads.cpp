/*
 * Pairs up triangles that follow each other in a mesh's index list, and sorts the results by the
 * direction they face. Triangles without an area go first, so that they can't separate a pair.
 * Each remaining one is joined with its successor if possible, put into one of six lists, and the
 * lists are strung together at the end.
 */
#include "engine/window/world/mesh_quads.h"

namespace {

using Triangle = std::array<std::uint32_t, 3>;

// Leaves out those without an area, which pointed ends have.
std::vector<Triangle> TrianglesOf(const Mesh& mesh) {
  std::vector<Triangle> triangles;
  const auto& corners = mesh.Triangles();
  const auto& points = mesh.Vertices();
  for (std::size_t i = 0; i < corners.size(); i += 3) {
    const Triangle one{corners[i], corners[i + 1], corners[i + 2]};
    const Vec3 first = points[one[0]];
    if (glm::cross(points[one[1]] - first, points[one[2]] - first) != Vec3(0)) triangles.push_back(one);
  }
  return triangles;
}

// Fails if they have no common edge.
std::optional<MeshQuad> Join(const Triangle& one, const Triangle& other) {
  // Triangles with the same winding run along their common edge in opposite directions: 0 1 2 and
  // 0 2 3 share the edge between 2 and 0, and become 0 1 2 3. Only indices are compared, so equal
  // points with different indices don't join.
  for (std::size_t i = 0; i < 3; ++i) {
    for (std::size_t j = 0; j < 3; ++j) {
      if (one[i] == other[(j + 1) % 3] && one[(i + 1) % 3] == other[j])
        return MeshQuad{one[(i + 1) % 3], one[(i + 2) % 3], one[i], other[(j + 2) % 3]};
    }
  }
  return {};
}

// Returns the number of one of six directions.
std::size_t SideOf(const std::vector<Vec3>& points, const MeshQuad& quad) {
  // The diagonals' cross product also works for a single triangle, whose last two vertices are
  // equal.
  const Vec3 normal = glm::cross(points[quad[2]] - points[quad[0]], points[quad[3]] - points[quad[1]]);
  const Vec3 size = glm::abs(normal);
  const int axis = size.x >= size.y && size.x >= size.z ? 0 : size.y >= size.z ? 1 : 2;
  return static_cast<std::size_t>(normal[axis] < 0 ? axis : axis + 3);
}

}

std::vector<MeshQuad> QuadsOf(const Mesh& mesh) {
  const std::vector<Triangle> triangles = TrianglesOf(mesh);
  std::array<std::vector<MeshQuad>, 6> sides;
  for (auto next = triangles.begin(); next != triangles.end(); ++next) {
    MeshQuad quad{(*next)[0], (*next)[1], (*next)[2], (*next)[2]};
    const auto joined = next + 1 != triangles.end() ? Join(*next, next[1]) : std::nullopt;
    // The quad already contains the second triangle, so the loop must skip it.
    if (joined) quad = *joined, ++next;
    sides[SideOf(mesh.Vertices(), quad)].push_back(quad);
  }
  std::vector<MeshQuad> quads;
  for (const auto& side : sides) quads.insert(quads.end(), side.begin(), side.end());
  return quads;
}
