// Smaller triangles in the same shape.
#include "engine/picture/mesh.h"

namespace {

constexpr int kMostRounds = 6;  // each halves the edges that are too long

}

void Mesh::Refine(float longestEdge) {
  for (int round = 0; round < kMostRounds; ++round) {
    std::map<std::pair<std::uint32_t, std::uint32_t>, std::uint32_t> middles;  // neighbours share them
    std::vector<std::uint32_t> finer;
    finer.reserve(triangles_.size() * 2);
    const auto add = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
      finer.insert(finer.end(), {a, b, c});
    };
    // None for an edge that is short enough.
    const auto middle = [&](std::uint32_t a, std::uint32_t b) -> std::optional<std::uint32_t> {
      if (Distance(vertices_[a], vertices_[b]) <= longestEdge) return {};
      const auto [found, isNew] = middles.try_emplace(std::minmax(a, b), VertexCount());
      if (isNew) AddMiddle(a, b);
      return found->second;
    };
    for (std::size_t i = 0; i + 2 < triangles_.size(); i += 3) {
      std::array<std::uint32_t, 3> corner{triangles_[i], triangles_[i + 1], triangles_[i + 2]};
      std::array<std::optional<std::uint32_t>, 3> cut;
      for (std::size_t edge = 0; edge < 3; ++edge) cut[edge] = middle(corner[edge], corner[(edge + 1) % 3]);
      const auto cuts =
          std::count_if(cut.begin(), cut.end(), [](const auto& one) { return one.has_value(); });
      if (cuts == 0) {
        add(corner[0], corner[1], corner[2]);
        continue;
      }
      // The first edge is cut; with two cuts the last one isn't.
      while (!cut[0] || (cuts == 2 && cut[2])) {
        std::rotate(corner.begin(), corner.begin() + 1, corner.end());
        std::rotate(cut.begin(), cut.begin() + 1, cut.end());
      }
      if (cuts == 1) {
        add(corner[0], *cut[0], corner[2]);
        add(*cut[0], corner[1], corner[2]);
      } else {
        add(*cut[0], corner[1], *cut[1]);
        add(*cut[0], *cut[1], cuts == 3 ? *cut[2] : corner[2]);
        add(corner[0], *cut[0], cuts == 3 ? *cut[2] : corner[2]);
        if (cuts == 3) add(*cut[2], *cut[1], corner[2]);
      }
    }
    triangles_ = std::move(finer);
    if (middles.empty()) break;
  }
  Measure();
}

void Mesh::AddMiddle(std::uint32_t a, std::uint32_t b) {
  vertices_.push_back((vertices_[a] + vertices_[b]) / 2.0f);
  normals_.push_back(Normalize(normals_[a] + normals_[b]));
  colors_.push_back(colors_[a]);
  if (!vertexBones_.empty()) vertexBones_.push_back(vertexBones_[a]);
}
