// Divides triangles without changing the shape.
#include "engine/picture/mesh.h"

namespace {

// An edge can shrink to a 64th of its length at most, even if that is still too long.
constexpr int kMostRounds = 6;  // each round halves all edges that are too long

// The clamped factor is the nearest place along the edge. For an edge from x = 0 to x = 2 and a
// point at x = 3, it is 6 / 4 = 1.5, clamped to 1, so the distance is measured from the end.
float DistanceToEdge(Vec3 point, Vec3 from, Vec3 to) {
  const Vec3 way = to - from;
  return Distance(point, from + way * Clamp01(glm::dot(point - from, way) / glm::dot(way, way)));
}

// If the point lies over the triangle's inside, the distance to its plane counts, otherwise the
// distance to the nearest edge.
float DistanceToTriangle(Vec3 point, const std::array<Vec3, 3>& corner) {
  const Vec3 normal = glm::cross(corner[1] - corner[0], corner[2] - corner[0]);
  float nearest = kInfinity;
  // Without an area, every test below would pass as 0 >= 0, and a zero normal would be normalized.
  bool isAbove = normal != Vec3(0);  // at a pointed end, some triangles have no area
  for (std::size_t i = 0; i < 3; ++i) {
    const Vec3 from = corner[i], to = corner[(i + 1) % 3];
    isAbove &= glm::dot(glm::cross(to - from, point - from), normal) >= 0;
    nearest = std::min(nearest, DistanceToEdge(point, from, to));
  }
  return isAbove ? std::abs(glm::dot(point - corner[0], Normalize(normal))) : nearest;
}

}

Mesh::Edge Mesh::Between(std::uint32_t a, std::uint32_t b) {
  return {std::min(a, b), std::max(a, b)};
}

// Distances and lengths are measured in `places`, so the pose decides what is cut, while the new
// vertices are averaged in the mesh's own space. Both lists must have the same length and order,
// since the same indices are used for both.
void Mesh::RefineAround(Vec3 point, float radius, float longestEdge, std::vector<Vec3>& places) {
  std::vector<Edge> cut;
  const auto addLongEdges = [&](std::size_t triangle) {
    const std::array corner{triangles_[triangle], triangles_[triangle + 1], triangles_[triangle + 2]};
    if (DistanceToTriangle(point, {places[corner[0]], places[corner[1]], places[corner[2]]}) > radius) return;
    for (std::size_t edge = 0; edge < 3; ++edge) {
      const std::uint32_t a = corner[edge], b = corner[(edge + 1) % 3];
      if (Distance(places[a], places[b]) > longestEdge) cut.push_back(Between(a, b));
    }
  };
  for (int round = 0; round < kMostRounds; ++round) {
    cut.clear();
    for (std::size_t i = 0; i + 2 < triangles_.size(); i += 3) addLongEdges(i);
    if (cut.empty()) break;
    // The order matters twice: CutTriangles searches this list by halving, and an edge's position
    // in it tells which new vertex is its middle. With duplicates, one edge would get two middles.
    std::sort(cut.begin(), cut.end());
    cut.erase(std::unique(cut.begin(), cut.end()), cut.end());  // neighbouring triangles share them
    for (const auto& [a, b] : cut) {
      AddMiddle(a, b);
      places.push_back((places[a] + places[b]) / 2.0f);
    }
    CutTriangles(cut);
  }
  // AddMiddle and CutTriangles leave the extent and version alone, so this must follow them. It
  // also runs if nothing was cut.
  Measure();
}

void Mesh::CutTriangles(const std::vector<Edge>& edges) {
  // With 10 vertices and 2 edges, the middles are vertices 8 and 9, in the order of the edges.
  const std::size_t firstMiddle = vertices_.size() - edges.size();
  std::vector<std::uint32_t> finer;
  finer.reserve(triangles_.size() * 2);
  const auto add = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    finer.insert(finer.end(), {a, b, c});
  };
  // All triangles are checked, not only those near the point, because a neighbour that shares a
  // cut edge must be divided too. Otherwise, a gap could open along it.
  for (std::size_t i = 0; i + 2 < triangles_.size(); i += 3) {
    std::array corner{triangles_[i], triangles_[i + 1], triangles_[i + 2]};
    std::array<std::optional<std::uint32_t>, 3> cut;  // empty if the edge isn't cut
    for (std::size_t edge = 0; edge < 3; ++edge) {
      const Edge own = Between(corner[edge], corner[(edge + 1) % 3]);
      const auto found = std::lower_bound(edges.begin(), edges.end(), own);
      if (found != edges.end() && *found == own)
        cut[edge] = static_cast<std::uint32_t>(firstMiddle + (found - edges.begin()));
    }
    const auto cuts = std::count_if(cut.begin(), cut.end(), [](const auto& one) { return one.has_value(); });
    if (cuts == 0) {
      add(corner[0], corner[1], corner[2]);
      continue;
    }
    // Rotate the corners until the first edge is cut and, if there are two cuts, the last edge isn't.
    while (!cut[0] || (cuts == 2 && cut[2])) {
      // Both arrays turn together, so that cut[i] stays the edge from corner[i] to the next one.
      // If edges 0 and 2 are cut, two turns move the cuts to edges 0 and 1.
      std::rotate(corner.begin(), corner.begin() + 1, corner.end());
      std::rotate(cut.begin(), cut.begin() + 1, cut.end());
    }
    if (cuts == 1) {
      add(corner[0], *cut[0], corner[2]);
      add(*cut[0], corner[1], corner[2]);
    } else {
      // Two cuts make three triangles and three cuts make four. Each keeps the direction of the
      // old corners, so it still faces outwards.
      add(*cut[0], corner[1], *cut[1]);
      add(*cut[0], *cut[1], cuts == 3 ? *cut[2] : corner[2]);
      add(corner[0], *cut[0], cuts == 3 ? *cut[2] : corner[2]);
      if (cuts == 3) add(*cut[2], *cut[1], corner[2]);
    }
  }
  triangles_ = std::move(finer);
}

// If only one end of the edge has been painted, its middle stays unpainted.
void Mesh::AddMiddle(std::uint32_t a, std::uint32_t b) {
  vertices_.push_back((vertices_[a] + vertices_[b]) / 2.0f);
  normals_.push_back(Normalize(normals_[a] + normals_[b]));
  // The end with the higher alpha gives its colour.
  colors_.push_back(colors_[a].a < colors_[b].a ? colors_[b] : colors_[a]);
  // Both ends have the same bone, because triangles never connect two parts and each part has one
  // bone.
  if (!vertexBones_.empty()) vertexBones_.push_back(vertexBones_[a]);
}
