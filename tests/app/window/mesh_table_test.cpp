// What is sent to the graphics card, and which parts of a mesh needn't be drawn.
#include "engine/window/world/mesh_table.h"

#include "engine/window/window.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

namespace {

std::size_t sent = 0;  // bytes

// Replaces the function that sends data with one that counts. Call it after the first use: epoxy sets each of
// its function pointers then, and would overwrite this one.
void CountWhatIsSent() {
  static const auto change = epoxy_glBufferSubData;
  epoxy_glBufferSubData = [](GLenum target, GLintptr first, GLsizeiptr size, const void* bytes) {
    sent += static_cast<std::size_t>(size);
    change(target, first, size, bytes);
  };
}

constexpr std::size_t kBytesOfBox = 24 * 32;  // four corners for each of its six sides

std::shared_ptr<Mesh> Boxes(int count) {
  auto mesh = std::make_shared<Mesh>();
  for (int i = 0; i < count; ++i) mesh->AddBox(Vec3(0), Vec3(1));
  return mesh;
}

class MeshTableTest : public WorldTest {
 protected:
  MeshTable& Table() { return *table_; }
  // Returns how many bytes are sent for a frame that shows all of these meshes.
  std::size_t Show(const std::vector<std::shared_ptr<Mesh>>& meshes) {
    table_->BeginFrame();
    for (const auto& mesh : meshes) table_->PlaceOf(*mesh);
    sent = 0;
    table_->Use(0);
    return sent;
  }

 private:
  VirtualDisplay display_;
  std::unique_ptr<Window> window_ = Window::Open({320, 180});
  std::unique_ptr<MeshTable> table_ = std::make_unique<MeshTable>();
};

// A mesh gets more vertices where blood appears on it.
TEST_F(MeshTableTest, OnlyTheMeshThatGrowsIsCopiedAgain) {
  const auto hit = Boxes(100);
  const std::vector<std::shared_ptr<Mesh>> all{Boxes(1000), Boxes(1000), Boxes(1000), hit};
  Show(all);
  CountWhatIsSent();
  EXPECT_EQ(Show(all), 0u);
  for (int hits = 0; hits < 20; ++hits) {
    for (int i = 0; i < 50; ++i) hit->AddBox(Vec3(0), Vec3(1));
    const std::size_t boxes = hit->Triangles().size() / 36;
    EXPECT_EQ(Show(all), boxes * kBytesOfBox) << "after hit " << hits + 1;
  }
}

// During a match, most meshes come and go. Here, all of them are kept: a new one could otherwise have the
// address of a destroyed one, and be mistaken for it.
TEST_F(MeshTableTest, NewMeshesDontCauseOthersToBeCopiedAgain) {
  std::vector seen{Boxes(1000)};
  Show({seen.back()});
  CountWhatIsSent();
  for (int i = 2; i < 15; ++i)
    EXPECT_EQ(Show({seen.emplace_back(Boxes(1000))}), 1000 * kBytesOfBox) << "shape " << i;
}

// A new mesh can get the address of one that is gone, and then also its place in the table. From within a
// closed shape, only backs can be seen.
TEST_F(MeshTableTest, NothingIsLeftOfALargerMeshWithTheSameAddress) {
  Mesh mesh;
  mesh.AddBox({0, 0, -9}, Vec3(1));
  Table().PlaceOf(mesh);
  mesh = Mesh();
  mesh.AddPrism(Vec3(0), Vec3(1), 4, Vec2(0));
  EXPECT_TRUE(Table().FacesAway(Table().PlaceOf(mesh).first, Vec3(0)));
}

// A processor doesn't draw the back of a rock, for example.
TEST_F(MeshTableTest, GroupsFaceAwayIfNoneOfTheirTrianglesCanBeSeen) {
  Mesh wall;
  for (int stone = 0; stone < 60; ++stone)
    wall.AddBox({stone % 10, stone / 10, 0}, Vec3(0.9f), AngleAxis(static_cast<float>(stone % 7), kUp));
  const std::vector<MeshQuad> quads = QuadsOf(wall);
  const auto canSee = [&](Vec3 eye, const MeshQuad& quad) {
    const Vec3 middle = (wall.Vertices()[quad[0]] + wall.Vertices()[quad[2]]) / 2.0f;
    return glm::dot(wall.Normals()[quad[0]] + wall.Normals()[quad[2]], eye - middle) > 0;
  };
  const MeshTable::Place place = Table().PlaceOf(wall);
  for (const Vec3 eye : {Vec3(5, 2, -20), Vec3(-30, 1, 4), Vec3(5, 40, 0.2f), Vec3(7, 3, 2)}) {
    int away = 0;
    for (int group = 0; group < place.count; ++group) {
      const auto first = quads.begin() + group * MeshTable::kQuadsOfGroup;
      const auto end = first + std::min<std::ptrdiff_t>(MeshTable::kQuadsOfGroup, quads.end() - first);
      const bool isAway = Table().FacesAway(place.first + group, eye);
      EXPECT_EQ(isAway, std::none_of(first, end, [&](const MeshQuad& quad) { return canSee(eye, quad); }));
      away += isAway;
    }
    EXPECT_GT(away, place.count / 3) << "of " << place.count;
  }
}

}
