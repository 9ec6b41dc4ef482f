/*
 * Builds levels from JSON and checks the resulting world from outside: rays test what is solid,
 * the navigation mesh tests where agents can walk, and a mover tests the borders. Reading turns
 * the text into a description, and building creates scene objects from it and returns the placed
 * spawns, paths and details. Invalid entries are logged and skipped while the rest is still built.
 * The last test covers an object that travels along a path.
 */
#include "engine/level/build_level.h"

#include "engine/level/path_follower.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/picture/air.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "tests/support/world_test.h"
#include "tests/support/yard.h"

namespace {

class LevelTest : public WorldTest {};

// Builds the yard, then reads its file again and looks for each walkable block in the world. A
// block must be hit by a ray, lie on the mesh with its own area and have a renderer around the
// same spot.
TEST_F(LevelTest, WalkableBlocksAreVisibleSolidAndOnTheNavigationMesh) {
  SceneObject& scene = Create("Yard");
  const PlacedLevel placed = BuildYard(scene);
  const auto file = Resources::Load<TextResource>("levels/yard");
  ASSERT_TRUE(file);
  int walkable = 0;
  for (const LevelBlock& block : ReadLevel(file->text, "levels/yard").blocks) {
    // A negative area marks a block that nobody walks on, and one for casts only isn't ground
    // either.
    if (block.area < 0 || block.castsOnly) continue;
    SCOPED_TRACE(block.name);
    ++walkable;
    // The block's position is its centre, so the top is half its height away along its own,
    // possibly tilted, up direction.
    const Vec3 top = block.at + Euler(block.turn) * Vec3(0, block.size.y / 2, 0);
    // Starts 1 above the surface and ends 1 below it. Another block lying on top would be hit
    // first and fail the name check.
    const auto hit = Physics::Ray(top + kUp, -kUp, 2);
    ASSERT_TRUE(hit);
    EXPECT_LT(Distance(hit->point, top), 0.01f);
    EXPECT_EQ(hit->object->name, block.name);
    const auto ground = NearestOnMesh(top, 0.15f);
    ASSERT_TRUE(ground);
    // The mesh gives the area as a bit: area 2 is 1 << 2 = 4.
    EXPECT_EQ(ground->area, 1u << block.area);
    const auto* renderer = hit->object->Get<MeshRenderer>();
    ASSERT_TRUE(renderer);
    const Bounds bounds = renderer->WorldBounds();
    // The hit point lies on the surface, so without the small margin the strict comparison could
    // fail.
    EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(hit->point - bounds.centre), bounds.reach + 0.01f)));
  }
  // Keeps the test from passing when the loop above skipped everything.
  EXPECT_GT(walkable, 10);

  std::map<std::string, int> spawns;
  for (const PlacedSpawn& spawn : placed.spawns) {
    ++spawns[spawn.team];
    // Spawns float about 0.95 above the ground, so this height is taken off before searching the
    // mesh.
    EXPECT_TRUE(NearestOnMesh(spawn.object->Position() - kUp * 0.95f, 0.1f))
        << spawn.team << " at " << spawn.object->Position().x << ", " << spawn.object->Position().z;
  }
  EXPECT_THAT(spawns, testing::UnorderedElementsAre(testing::Pair("Delta", 5), testing::Pair("Recon", 5),
                                                    testing::Pair("All", 8), testing::Pair("Players", 5),
                                                    testing::Pair("Morkins", 8)));
  ASSERT_TRUE(placed.Path("Patrol"));
  for (const SceneObject* point : placed.Path("Patrol")->Children())
    EXPECT_TRUE(NearestOnMesh(point->Position(), 0.1f));
  EXPECT_TRUE(scene.FindChild("Ladder"));
  EXPECT_TRUE(Air::Current().fog);
  ASSERT_TRUE(Air::Current().sun);
  // The light has to fall at more than 30 degrees below the horizon, as sin(30°) = 0.5.
  EXPECT_LT(Air::Current().sun->Owner().Forward().y, -0.5f);
}

TEST_F(LevelTest, InvalidEntriesAreLeftOutAndLogged) {
  // Announced before the level is read, since these errors are logged while reading and building.
  // The numbers are positions in the file's lists, so entries left out earlier don't shift them:
  // the null is blocks[5].
  for (const char* line :
       {"test: blocks[1] is left out", "test: blocks[2] is left out",
        "test: blocks[3] is left out: there is no layer", "test: spawns[0] is left out",
        "test: blocks[5] is left out: is empty", "test: links[1] is left out: an end lies off",
        "test: objects[0] is left out: there is no template", "test: the path Nowhere is left out"})
    ExpectError(line);
  const Level level = ReadLevel(R"({
    "blocks": [ { "at": [0, -0.5, 0], "size": [20, 1, 20] }, { "size": [1, 0, 1] }, { "at": "here" },
                { "layer": "Cellar" }, { "at": [5, 0.5, 5], "area": -1 }, null ],
    "spawns": [ { "at": [0, 0, 0] }, { "team": "Delta" } ],
    "links": [ { "from": [0, 0, 0], "to": [2, 0, 0] }, { "from": [0, 0, 0], "to": [0, 5, 0] } ],
    "paths": { "Nowhere": [], "Short": [[1, 0, 1]] },
    "objects": [ { "template": "Props/Nothing" } ] })",
                                "test");
  SceneObject& scene = Create("Level");
  const PlacedLevel placed = BuildLevel(scene, level, "test");
  // The first block and the one with area -1 remain; a negative area is no mistake.
  EXPECT_EQ(scene.FindChild("Blocks")->Children().size(), 2u);
  EXPECT_EQ(placed.spawns.size(), 1u);
  EXPECT_EQ(placed.paths.size(), 1u);
  EXPECT_TRUE(NearestOnMesh({0, 0, 0}, 0.1f));
}

TEST_F(LevelTest, WallsBlockAndStairsAndRampsLeadUp) {
  // Registered before the level is built, because an object with an unknown template would be left
  // out.
  Template::Register("Props/Statue", [](SceneObject& root) { root.Add<BoxCollider>().size = Vec3(2); });
  // The foot is the middle of a block's underside: at height -1 and 1 high, the floor ends at 0.
  // The block at z = 12 is 4 deep, so it begins at z = 10, where the stairs and the ramp arrive at
  // its height of 3. The wall along x = 0 divides the floor, with the stairs on one side and the
  // ramp on the other.
  const Level level = ReadLevel(R"({
    "surfaces": { "oak": { "material": "Level/Planks", "tag": "Wood" } },
    "blocks": [ { "foot": [0, -1, 0], "size": [40, 1, 20] }, { "foot": [0, 0, 12], "size": [40, 3, 4], "surface": "oak" },
                { "foot": [-18, 0, -8], "size": [1, 1, 1], "area": -1, "repeat": { "times": 3, "by": [3, 0, 0] } } ],
    "walls": [ { "from": [0, 0, -10], "to": [0, 0, 10], "gaps": [ { "at": 4, "width": 2, "height": 2.2 } ] } ],
    "stairs": [ { "from": [-8, 0, 5], "to": [-8, 3, 10], "surface": "oak" } ],
    "ramps": [ { "from": [8, 0, 4], "to": [8, 3, 10] } ],
    "objects": [ { "template": "Props/Statue", "at": [12, 1, 0], "detail": "Normal" } ] })",
                                "test");
  const PlacedLevel placed = BuildLevel(Create("Level"), level, "test");
  EXPECT_TRUE(CanWalk({-8, 0, 0}, {8, 3, 12}));
  EXPECT_TRUE(CanWalk({8, 0, 0}, {-8, 3, 12}));

  // Crosses the wall from x = -3 to 3 at the given place. The gap is measured from the wall's
  // start: -10 + 4 = -6 is its middle, and above 2.2 the wall is closed again.
  const auto onWall = [](float z, float height) {
    return Physics::Ray({-3, height, z}, kRight, 6).has_value();
  };
  EXPECT_TRUE(onWall(0, 1));
  EXPECT_FALSE(onWall(-6, 1));  // in the doorway
  EXPECT_TRUE(onWall(-6, 2.5f));
  // Close to the upper end, the last step already has the full height of 3. A slope would only
  // reach 3 * 4.8 / 5 = 2.88 here.
  const auto step = Physics::Ray({-8, 5, 9.8f}, -kUp, 9);
  ASSERT_TRUE(step);
  EXPECT_NEAR(step->point.y, 3, 0.001f);
  EXPECT_EQ(step->object->tag, "Wood");
  // Halfway from z = 4 to z = 10, the ramp has half its height.
  const auto slope = Physics::Ray({8, 5, 7}, -kUp, 9);
  ASSERT_TRUE(slope);
  EXPECT_NEAR(slope->point.y, 1.5f, 0.01f);

  // The count includes the first block, so the three stand at x = -18, -15 and -12. The ray ends
  // at a height of 0.5 and can't hit the floor by mistake.
  EXPECT_TRUE(Physics::Ray({-12, 5, -8}, -kUp, 4.5f));  // the last block of the row
  EXPECT_FALSE(NearestOnMesh({12, 0, 0}, 0.5f));        // agents have to walk around the statue
  EXPECT_EQ(placed.details[1].size(), 1u);
}

TEST_F(LevelTest, PlayersCantLeaveEvenAboveTheWallsButShotsCan) {
  // The wide plate exists for casts only and must not extend the borders. They follow the floor,
  // from -10 to 20 along x and from -10 to 10 along z, and the wall at 20.2.
  const Level level = ReadLevel(R"({
    "blocks": [ { "at": [0, -2, 0], "size": [300, 1, 300], "castsOnly": true }, { "foot": [5, -1, 0], "size": [30, 1, 20] } ],
    "walls": [ { "from": [20.2, 0, -10], "to": [20.2, 0, 10] } ] })",
                                "test");
  BuildLevel(Create("Level"), level, "test");
  SceneObject& figure = Create("Figure");
  figure.layer = Physics::Layer("Movers");
  auto& mover = figure.Add<CharacterMover>();
  // These are the distances from the middle to the four borders.
  for (const Vec3 way : {Vec3(20.4f, 0, 0), Vec3(-10, 0, 0), Vec3(0, 0, 10.2f), Vec3(0, 0, -10.2f)}) {
    const Vec3 start{0, 12, 0};
    figure.SetPosition(start);
    PlayFrame();
    // Tries to go twice as far as the border, high above the walls, and has to stop near it. The
    // tolerance leaves room for the mover's own width.
    mover.Move(way * 2.0f);
    EXPECT_LT(Distance(figure.Position(), start + way), 0.45f);
    // The border that stopped the mover isn't there for rays.
    EXPECT_FALSE(Physics::Ray(start, way, 100));
  }
}

TEST_F(LevelTest, AFileThatCannotBeReadGivesAnEmptyLevel) {
  ExpectError("levels/nowhere isn't a level");
  EXPECT_TRUE(BuildLevel(Create("Level"), "nowhere").spawns.empty());
  // Even within a wide radius there is no ground, so no mesh of an earlier level is left over.
  EXPECT_FALSE(NearestOnMesh({0, 0, 0}, 100));
}

TEST_F(LevelTest, AFollowerMovesAtConstantSpeedAndEndsAtOne) {
  SceneObject& path = Create("Path");
  // The two sections have the lengths 1 and 3, 4 in total.
  for (const Vec3 point : {Vec3(0, 0, 0), Vec3(1, 0, 0), Vec3(1, 3, 0)})
    path.AddChild("Point").SetLocalPosition(point);
  auto& follower = Create("Cart").Add<PathFollower>();
  follower.path = &path;
  // The speed is the share of the path covered per second. After one second the cart has done half
  // of the 4, which is 1 up the second section; counting by points, it would still be at the
  // corner.
  follower.speed = 0.5f;
  Play(1);
  EXPECT_LT(Distance(follower.Owner().Position(), {1, 1, 0}), 0.01f);
  // The progress would come to 1.05 but stops at 1.
  Play(1.1f);
  EXPECT_EQ(follower.progress, 1);
  EXPECT_EQ(follower.Owner().Position(), Vec3(1, 3, 0));
  // From the end, another 0.5 wraps round to the middle of the path.
  follower.loop = true;
  Play(1);
  EXPECT_LT(Distance(follower.Owner().Position(), {1, 1, 0}), 0.01f);
}

}
