#include "engine/level/build_level.h"

#include "engine/level/path_follower.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"
#include "engine/picture/air.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "tests/support/world_test.h"
#include "tests/support/yard.h"

namespace {

class LevelTest : public WorldTest {};

TEST_F(LevelTest, WalkableTopsAreSeenStruckAndOnTheMesh) {
  SceneObject& scene = Create("Yard");
  const PlacedLevel placed = BuildYard(scene);
  const auto file = Resources::Load<TextResource>("levels/yard");
  ASSERT_TRUE(file);
  int walkable = 0;
  for (const LevelBlock& block : ReadLevel(file->text, "levels/yard").blocks) {
    if (block.area < 0 || block.castsOnly) continue;
    SCOPED_TRACE(block.name);
    ++walkable;
    const Vec3 top = block.at + Euler(block.turn) * Vec3(0, block.size.y / 2, 0);
    const auto hit = Physics::Ray(top + kUp, -kUp, 2);
    ASSERT_TRUE(hit);
    EXPECT_LT(Distance(hit->point, top), 0.01f);
    EXPECT_EQ(hit->object->name, block.name);
    const auto ground = NearestOnMesh(top, 0.15f);
    ASSERT_TRUE(ground);
    EXPECT_EQ(ground->area, 1u << block.area);
    const auto* renderer = hit->object->Get<MeshRenderer>();
    ASSERT_TRUE(renderer);
    const Bounds bounds = renderer->WorldBounds();
    EXPECT_TRUE(glm::all(glm::lessThan(glm::abs(hit->point - bounds.centre), bounds.reach + 0.01f)));
  }
  EXPECT_GT(walkable, 10);

  std::map<std::string, int> spawns;
  for (const PlacedSpawn& spawn : placed.spawns) {
    ++spawns[spawn.team];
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
  EXPECT_LT(Air::Current().sun->Owner().Forward().y, -0.5f);
}

TEST_F(LevelTest, WrongEntriesAreLeftOutAndLogged) {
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
  EXPECT_EQ(scene.FindChild("Blocks")->Children().size(), 2u);
  EXPECT_EQ(placed.spawns.size(), 1u);
  EXPECT_EQ(placed.paths.size(), 1u);
  EXPECT_TRUE(NearestOnMesh({0, 0, 0}, 0.1f));
}

TEST_F(LevelTest, AFileThatCannotBeReadGivesAnEmptyLevel) {
  ExpectError("levels/nowhere is no level");
  EXPECT_TRUE(BuildLevel(Create("Level"), "nowhere").spawns.empty());
  EXPECT_FALSE(NearestOnMesh({0, 0, 0}, 100));
}

TEST_F(LevelTest, AFollowerKeepsItsPaceAndEndsAtOne) {
  SceneObject& path = Create("Path");
  for (const Vec3 point : {Vec3(0, 0, 0), Vec3(1, 0, 0), Vec3(1, 3, 0)})
    path.AddChild("Point").SetLocalPosition(point);
  auto& follower = Create("Cart").Add<PathFollower>();
  follower.path = &path;
  follower.speed = 0.5f;
  Play(1);
  EXPECT_LT(Distance(follower.Owner().Position(), {1, 1, 0}), 0.01f);
  Play(1.1f);
  EXPECT_EQ(follower.progress, 1);
  EXPECT_EQ(follower.Owner().Position(), Vec3(1, 3, 0));
  follower.loop = true;
  Play(1);
  EXPECT_LT(Distance(follower.Owner().Position(), {1, 1, 0}), 0.01f);
}

}
