// The maps of matches are places to fight in, and the check that says so finds what is wrong.
#include "content/content.h"
#include "content/levels/check.h"
#include "content/match/maps.h"
#include "engine/scene/find.h"
#include "engine/storage/resources.h"
#include "tests/support/world_test.h"

namespace {

// Builds levels out of their descriptions and examines the result. The maps with the indices 0 to
// 3 must have no faults, enough spawns and varied ground, while a small level that is wrong on
// purpose must give exactly the expected messages. FaultsOf looks at the placed level, but
// UnknownMembers at the raw text. The content is registered in the constructor, before a level is
// built.
class LevelsTest : public WorldTest {
 protected:
  LevelsTest() { RegisterContent(); }
};

class MapsTest : public LevelsTest, public testing::WithParamInterface<int> {};

TEST_P(MapsTest, HasNoFaults) {
  const MatchMap& map = MatchMaps()[static_cast<std::size_t>(GetParam())];
  const PlacedLevel placed = BuildLevel(Create(map.level), map.level);
  EXPECT_THAT(FaultsOf(placed), testing::IsEmpty());
  EXPECT_THAT(UnknownMembers(Resources::Load<TextResource>("levels/" + map.level)->text), testing::IsEmpty());

  std::map<std::string, int> spawns;
  for (const LevelSpawn& spawn : placed.plan.spawns) ++spawns[spawn.team];
  // A team without spawns counts as 0 here, because the map creates missing entries.
  EXPECT_GE(spawns["All"], 8);
  EXPECT_GE(spawns["Delta"], 5);
  EXPECT_GE(spawns["Recon"], 5);
  // Works in both directions: a map without monsters must not reach both numbers. 5 Players and 7
  // Morkins count as no monsters.
  EXPECT_EQ(spawns["Players"] >= 5 && spawns["Morkins"] >= 8, map.hasMonsters);

  std::set<std::string> grounds;
  for (const LevelBlock& block : placed.plan.blocks) {
    // Blocks with a negative area only count if they are water. The set holds each tag once,
    // however many blocks have it.
    if (block.area >= 0 || block.tag == "Water") grounds.insert(block.tag);
  }
  EXPECT_GE(grounds.size(), 4u);
}
INSTANTIATE_TEST_SUITE_P(All, MapsTest, testing::Range(0, 4));

TEST_F(LevelsTest, FaultsAreFoundWithTheirPlace) {
  // The wall at x = -6 is as long as the floor is deep, so it cuts off spawns[2] at x = -8. The
  // pillar at x = 2 encloses spawns[1]. Nothing stands between spawns[0] and spawns[3], both at z
  // = 3.
  const std::string text = R"({
    "blocks": [ { "foot": [0, -1, 0], "size": [30, 1, 10] }, { "foot": [2, 0, 0], "size": [1, 2, 1], "area": -1 },
                { "foot": [12, 3, 0], "size": [4, 1, 4], "colour": "red" } ],
    "walls": [ { "from": [-6, 0, -5], "to": [-6, 0, 5] } ],
    "spawns": [ { "team": "Delta", "at": [0, 0.95, 3] }, { "team": "All", "at": [2, 0.95, 0] },
                { "team": "Recon", "at": [-8, 0.95, 0] }, { "team": "Recon", "at": [6, 0.95, 3] } ],
    "objects": [ { "template": "Props/Barrel", "at": [0, 0, -3] } ] })";
  const PlacedLevel placed = BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  EXPECT_THAT(FaultsOf(placed),
              testing::UnorderedElementsAre(
                  "spawns[1] stands in something", "spawns[1] can't be reached from spawns[0]",
                  "spawns[1] has no way to spawns[0]", "spawns[2] can't be reached from spawns[0]",
                  "spawns[2] has no way to spawns[0]", "spawns[0] sees spawns[3] of the other side"));
  // The same text was built above, so an unknown member doesn't keep a level from being read.
  EXPECT_THAT(UnknownMembers(text), testing::ElementsAre("blocks[2] has the unknown member colour"));
}

}
