/*
 * Builds small levels out of blocks, paints their maps and reads single pixels back. The lookup
 * turns a world place into a pixel by the area of the shared map, so a map must be painted before
 * it is sampled. Where height matters, the checks compare green values, as higher ground must be
 * greener.
 */
#include "engine/level/map_picture.h"

#include "tests/support/world_test.h"

namespace {

class MapPictureTest : public WorldTest {
 protected:
  void Add(Vec3 at, Vec3 size, const std::string& material = "Level/Sand", Vec3 turn = {0, 0, 0}) {
    LevelBlock& block = level.blocks.emplace_back();
    block.at = at, block.size = size, block.material = material, block.turn = turn;
  }
  // Returns the colour for this place, including opacity.
  Color At(float x, float z) const {
    // The place must lie inside the painted area, since the index isn't checked. Rows count down
    // from the largest z: in an area from z -10 to 10, z 5 gives a share of 0.75 and a row a
    // quarter of the way down.
    const Vec2 share = (Vec2(x, z) - map.area.Min()) / map.area.Size();
    const Texture& picture = *map.texture;
    const int column = static_cast<int>(share.x * static_cast<float>(picture.Width()));
    const int row = static_cast<int>((1 - share.y) * static_cast<float>(picture.Height()));
    const std::uint8_t* pixel =
        &picture.Pixels()[static_cast<std::size_t>(row * picture.Width() + column) * 4];
    return {static_cast<float>(pixel[0]) / 255, static_cast<float>(pixel[1]) / 255,
            static_cast<float>(pixel[2]) / 255, static_cast<float>(pixel[3]) / 255};
  }

  Level level;
  MapPicture map;
};

TEST_F(MapPictureTest, ShowsBlocksAtTheirPositions) {
  Add({0, -0.5f, 0}, {40, 1, 20});
  Add({15, 1, 5}, {4, 2, 4});
  Add({15, 4, 5}, {2, 1, 2});  // it is higher, so it covers the block before it
  Add({-10, 1, 0}, {8, 0.2f, 3}, "Level/Planks", {0, 0, 20});  // it is tilted, and rises along x
  Add({0, 1, 5}, {3, 2, 0.02f}, "Level/Glass");
  Add({0, 0, -5}, {4, 0.1f, 4}, "Level/Water");
  // Although it is 400 wide, this block must not widen the area, which stays 40 by 20.
  Add({0, -1, 0}, {400, 1, 400}, "Level/Grass");
  level.blocks.back().castsOnly = true;
  Add({-15, 5, 5}, {4, 2, 4});
  level.blocks.back().visible = false;
  map = PaintMap(level);

  EXPECT_EQ(map.area, Rect(-20, -10, 40, 20));
  EXPECT_EQ(map.texture->Width(), 320);
  const Color ground = At(5, -5);
  EXPECT_EQ(ground.a, 1);
  // The lower block spans x 13 to 17 and the upper one 14 to 16, so only the lower one shows at x
  // 16.5.
  EXPECT_GT(At(16.5f, 5).g, ground.g + 0.05f);
  EXPECT_GT(At(15, 5).g, At(16.5f, 5).g);
  EXPECT_EQ(At(15, -5), ground);
  EXPECT_GT(At(-7.5f, 0).g, At(-12.5f, 0).g);
  EXPECT_NEAR(At(0, 5).b, 0.9f, 0.01f);
  EXPECT_NEAR(At(0, -5).g, 0.4f, 0.01f);
  EXPECT_EQ(At(-15, 5), ground);
}

TEST_F(MapPictureTest, LargeLevelsFitAndEmptyOnesHaveNoPicture) {
  EXPECT_FALSE(PaintMap(level).texture);
  Add({0, 0, 0}, {900, 1, 30});
  map = PaintMap(level);
  EXPECT_EQ(map.texture->Width(), Texture::kLargestSide);
  EXPECT_EQ(At(449, 14), At(0, 0));
}

}
