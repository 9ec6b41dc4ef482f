// What is left out of the picture because it is behind a wall.
#include "engine/window/world/hiding_blocks.h"

#include <gtest/gtest.h>

#include "engine/base/math.h"

namespace {

// The pose of a wall 4 m wide, 3 m high and 0.3 m thick.
glm::mat4x3 Wall(Vec3 centre, float turned) {
  const glm::mat3 turn(glm::mat3_cast(AngleAxis(turned, kUp)));
  return {turn[0] * 4.0f, turn[1] * 3.0f, turn[2] * 0.3f, centre};
}

TEST(HidingBlocksTest, OnlyWhatIsCompletelyBehindAWallIsHidden) {
  const struct {
    const char* what;
    Bounds bounds;
    bool isHidden;
  } cases[] = {
      {"a figure behind it", {{0, 0, 8}, {0.5f, 1, 0.5f}}, true},
      {"a house behind it", {{0, 0, 12}, {8, 2, 2}}, false},
      {"a figure that looks round its edge", {{3.2f, 0, 8}, {0.5f, 1, 0.5f}}, false},
      {"a figure before it", {{0, 0, 3}, {0.5f, 1, 0.5f}}, false},
      {"a picture on its front", {{0, 0, 4.83f}, {0.5f, 0.5f, 0.02f}}, false},
      {"the wall itself", {{0, 0, 5}, {2, 1.5f, 0.15f}}, false},
      {"a figure behind the viewer", {{0, 0, -8}, {0.5f, 1, 0.5f}}, false},
  };
  for (const float turned : {0.0f, 180.0f}) {
    HidingBlocks blocks;
    blocks.Begin(Vec3(0));
    blocks.Add(Wall({0, 0, 5}, turned), 0.6f);
    for (const auto& one : cases) EXPECT_EQ(blocks.Hide(one.bounds), one.isHidden) << one.what;
  }
}

// The eye sees one, two or three sides of the wall.
TEST(HidingBlocksTest, AWallHidesTheSpaceBehindItsWholeOutline) {
  for (const Vec3 eye : {Vec3(0), Vec3(4, 0, 0), Vec3(4, 4, 0), Vec3(-4, -4, 0), Vec3(-4, 4, 10)}) {
    HidingBlocks blocks;
    blocks.Begin(eye);
    blocks.Add(Wall({0, 0, 5}, 0), 0.6f);
    const auto hidesBehind = [&](float x, float y) {
      return blocks.Hide({eye + (Vec3(x, y, 5) - eye) * 2.0f, Vec3(0.05f)});
    };
    for (const float side : {-1.0f, 1.0f}) {
      EXPECT_TRUE(hidesBehind(1.8f * side, 1.3f) && hidesBehind(1.8f * side, -1.3f)) << eye.x << " " << eye.y;
      EXPECT_FALSE(hidesBehind(2.3f * side, 0) || hidesBehind(0, 1.8f * side)) << eye.x << " " << eye.y;
    }
  }
}

// Its front isn't drawn there, so the picture shows what is behind it.
TEST(HidingBlocksTest, AWallAtTheEyeHidesNothing) {
  HidingBlocks blocks;
  blocks.Begin(Vec3(0));
  blocks.Add(Wall({0, 0, 0.5f}, 0), 0.6f);
  EXPECT_FALSE(blocks.Hide({{0, 0, 8}, {0.5f, 1, 0.5f}}));
}

}
