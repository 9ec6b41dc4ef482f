// What is sent to the graphics card when a shape changes.
#include "engine/window/mesh_table.h"

#include "engine/window/window.h"
#include "tests/support/virtual_display.h"
#include "tests/support/world_test.h"

namespace {

std::size_t sent = 0;  // bytes

// The library finds each function when it is first called, and would take our own away then.
void CountWhatIsSent() {
  static const auto change = epoxy_glBufferSubData;
  epoxy_glBufferSubData = [](GLenum target, GLintptr first, GLsizeiptr size, const void* bytes) {
    sent += static_cast<std::size_t>(size);
    change(target, first, size, bytes);
  };
}

std::shared_ptr<Mesh> Boxes(int count) {
  auto mesh = std::make_shared<Mesh>();
  for (int i = 0; i < count; ++i) mesh->AddBox(Vec3(0), Vec3(1));
  return mesh;
}

class MeshTableTest : public WorldTest {
 protected:
  // How much one frame sends that shows all of them.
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

// Whoever is hit in a fight gets finer where the blood shows.
TEST_F(MeshTableTest, AMeshThatGrowsIsSentAloneWhileOthersStand) {
  const auto hit = Boxes(100);
  const std::vector<std::shared_ptr<Mesh>> all{Boxes(1000), Boxes(1000), Boxes(1000), hit};
  Show(all);
  CountWhatIsSent();
  EXPECT_EQ(Show(all), 0u);
  for (int hits = 0; hits < 20; ++hits) {
    for (int i = 0; i < 50; ++i) hit->AddBox(Vec3(0), Vec3(1));
    const std::size_t corners = hit->Triangles().size();
    EXPECT_EQ(Show(all), corners * 32) << "after hit " << hits + 1;
  }
}

// In the course of a match most shapes come and go. Here they are kept, or a new one would lie where one was
// that has ended, and count as that.
TEST_F(MeshTableTest, WhatIsNewIsSentAloneHoweverMuchThereHasBeen) {
  std::vector seen{Boxes(1000)};
  Show({seen.back()});
  CountWhatIsSent();
  for (int i = 2; i < 15; ++i)
    EXPECT_EQ(Show({seen.emplace_back(Boxes(1000))}), 36'000u * 32) << "shape " << i;
}

}
