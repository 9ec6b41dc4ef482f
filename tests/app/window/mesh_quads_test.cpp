#include "engine/window/world/mesh_quads.h"

#include <gtest/gtest.h>

namespace {

// The sum of all triangles' normals times their distance from the origin is three times the volume. It is
// only right if none of them is missing, doubled or turned over.
float VolumeOf(const Mesh& mesh) {
  float volume = 0;
  const auto& points = mesh.Vertices();
  for (const auto& [a, b, c, d] : QuadsOf(mesh)) {
    volume += glm::dot(points[a], glm::cross(points[b], points[c])) / 6;
    volume += glm::dot(points[a], glm::cross(points[c], points[d])) / 6;
  }
  return volume;
}

TEST(MeshQuadsTest, TheyKeepTheShapeAndFewOfThemAreSingleTriangles) {
  const struct {
    const char* shape;
    std::function<void(Mesh&)> add;
    std::size_t most;  // quads
    float volume;
  } cases[] = {
      {"a box", [](Mesh& mesh) { mesh.AddBox({1, 2, 3}, Vec3(2)); }, 6, 8},
      {"a sphere", [](Mesh& mesh) { mesh.AddSphere({1, 2, 3}, 1); }, 9 * 12, 3.85f},
      {"a column with five sides", [](Mesh& mesh) { mesh.AddPrism({1, 2, 3}, Vec3(2), 5); }, 9, 4.75f},
      {"a pyramid", [](Mesh& mesh) { mesh.AddPrism({1, 2, 3}, Vec3(3), 4, Vec2(0)); }, 5, 9},
      {"nothing", [](Mesh&) {}, 0, 0},
  };
  for (const auto& one : cases) {
    Mesh mesh;
    one.add(mesh);
    EXPECT_LE(QuadsOf(mesh).size(), one.most) << one.shape;
    EXPECT_NEAR(VolumeOf(mesh), one.volume, 0.01f) << one.shape;
  }
}

}
