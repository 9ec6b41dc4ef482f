// The game's maps are suitable for matches, and the check that says so finds problems.
#include "app/show.h"
#include "content/content.h"
#include "content/levels/check.h"
#include "content/levels/one_way_shots.h"
#include "content/match/maps.h"
#include "content/texts.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/casts.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "engine/storage/resources.h"
#include "tests/support/world_test.h"

namespace {

// Builds levels and props, then questions them with FaultsOf, physics casts and navigation agents.
// The shipped maps must give an empty list of faults, while small levels written as JSON inside
// the tests must give particular messages, so the check is tested in both directions. Content is
// registered in the fixture's constructor because the tests look up levels and templates by name.
// Casts and searches see whatever stands in the world, so tests that go through several props or
// levels destroy each one before creating the next.
class LevelsTest : public WorldTest {
 protected:
  LevelsTest() { RegisterContent(); }
};

// The parameter is an index into MatchMaps(), so each map is a test of its own and fails on its
// own.
class MapsTest : public LevelsTest, public testing::WithParamInterface<int> {};

TEST_P(MapsTest, HasNoFaults) {
  const MatchMap& map = MatchMaps()[static_cast<std::size_t>(GetParam())];
  const PlacedLevel placed = BuildLevel(Create(map.level), map.level);
  EXPECT_THAT(FaultsOf(placed, map.hasMonsters), testing::IsEmpty());
  // Entries that were left out while reading are counted here. The test with the unknown member
  // colour shows the count rising to 1 for a single dropped block.
  EXPECT_EQ(placed.plan.faults, 0);
  EXPECT_TRUE(ReadTexts()["localization"]["English"]["localizeItems"].contains(map.name))
      << map.name << " has no text in content/Localization";
}
// The range excludes its end, so it covers exactly the valid indices and grows with the list. It
// is evaluated when the tests are registered, before any fixture exists, so MatchMaps() has to
// work without RegisterContent().
INSTANTIATE_TEST_SUITE_P(All, MapsTest, testing::Range(0, static_cast<int>(MatchMaps().size())));

// Two names lead to the same scene: the level's own name and the name Kestrun. The refused
// "Castle" shows that capitals matter.
TEST_F(LevelsTest, TheNameOfAMatchsSceneShowsItsLevel) {
  for (const char* name : {"castle", "Kestrun"}) {
    EXPECT_TRUE(ShowAlone(name));
    PlayFrame();
    EXPECT_EQ(Scenes::Active().name, "castle");
  }
  EXPECT_FALSE(ShowAlone("Castle"));
}

// Only for the game's own arenas. Others needn't have all of this.
TEST_F(LevelsTest, EachArenaUsesAllFeaturesOfLevels) {
  for (const std::string level : {"castle", "market", "foundry", "abbey"}) {
    SCOPED_TRACE(level);
    const Level plan = ReadLevel(Resources::Load<TextResource>("levels/" + level)->text, level);
    std::set<std::string> grounds, tags;
    for (const LevelBlock& block : plan.blocks) {
      tags.insert(block.tag);
      // A block counts as walked on if it has an area of 0 or more and doesn't exist for casts
      // alone. Glass and oldMetal are therefore allowed on walls and on blocks with the area -1.
      const bool isWalkedOn = block.area >= 0 && !block.castsOnly;
      EXPECT_FALSE(isWalkedOn && (block.tag == "Glass" || block.tag == "oldMetal"))
          << block.name << " makes no sound when walked on";
      // Water counts as a ground whatever its area is. The set holds each tag once, so ten blocks
      // with the same tag still add only one of the four grounds needed below.
      if (block.area >= 0 || block.tag == "Water") grounds.insert(block.tag);
    }
    // Asking this map for a template that the level lacks adds it with the count 0, so the
    // comparisons below need no check for missing entries.
    std::map<std::string, int> props;
    for (const LevelObject& object : plan.objects) ++props[object.templatePath];
    EXPECT_GE(grounds.size(), 4u);
    EXPECT_TRUE(tags.contains("Water"));
    EXPECT_TRUE(tags.contains("Glass") || props["Props/BreakablePane"] > 0);
    EXPECT_TRUE(props["Props/Ladder"] >= 2 || props["Props/CraneLoad"] > 0);
    EXPECT_GE(props["Props/BreakableCrate"] + props["Props/ExplodingBarrel"], 1);
  }
}

// Each ray passes through one chosen point of a prop, given relative to where Instantiate puts it.
// Pairs of points enclose the shape: the silo's wall must stop a ray 1.41 m from its axis, at (1,
// 1), but not one 1.98 m away, at (1.4, 1.4).
TEST_F(LevelsTest, ShotsStopAtTheVisibleShapeOfAProp) {
  struct Case {
    const char *prop, *what;
    Vec3 at;
    bool stops;
  };
  const Case cases[] = {
      {"OreSilo", "beside its round wall", {1.4f, 2, 1.4f}, false},
      {"OreSilo", "its wall", {1, 2, 1}, true},
      {"BlueTent", "its roof, above what stops players", {0, 3.8f, 0}, true},
      {"Stall", "between the goods and the awning", {0, 1.9f, 0}, false},
      {"SnowPine", "its branches", {0.6f, 2, 0}, true},
      {"SnowPine", "beside its trunk", {0.2f, 0.8f, 0}, false},
      {"AbbeyArch", "its top", {0, 4.9f, 0}, true},
      {"AbbeyArch", "its opening", {0, 2, 0}, false},
  };
  for (const auto& [prop, what, at, stops] : cases) {
    SceneObject& object = Instantiate(TemplateAt(std::string("Props/") + prop));
    // The ray runs level and at a right angle to the line from the prop's axis to the point, so it
    // grazes a round shape instead of crossing its middle. For (1.4, 2, 1.4) the direction is
    // (0.71, 0, -0.71). Points with x = 0 get an extra (0, 0, 1), because a point on the axis
    // would otherwise give a zero vector, which has no direction.
    const Vec3 way = Normalize(Vec3(at.z, 0, -at.x) + Vec3(0, 0, at.x == 0 ? 1 : 0));
    // The ray starts 5 m before the point and is 10 m long, so the point lies in its middle.
    EXPECT_EQ(Physics::Ray(at - way * 5.0f, way, 10).has_value(), stops) << prop << ": " << what;
    DestroyNow(&object);
  }
}

// Players can go straight from one place to the other. Walls have no walkable top, so a door's sill needs a
// floor of its own.
TEST_F(LevelsTest, BotsNeedNoDetours) {
  struct Case {
    const char *level, *past;
    Vec3 from, to;
  };
  for (const Case& one : {Case{"abbey", "the door to the gangway", {-10, 3, 0}, {-12.4f, 2.4f, 0}},
                          {"abbey", "the door to the gallery", {8.6f, 3, 10}, {8.6f, 3, 12.4f}},
                          {"abbey", "the door to the choir", {-12.3f, 0, 22.8f}, {-10, 0.5f, 22.8f}},
                          {"abbey", "the gravestone", {-14, 0, -10}, {-14, 0, -8}},
                          {"abbey", "the dormitory's northern window", {25, 1.7f, 11.2f}, {25, 3, 8.2f}},
                          {"abbey", "the dormitory's southern window", {20, 1.7f, -13.3f}, {20, 3, -10.2f}},
                          {"abbey", "the bell tower's ladder", {-18.8f, 0, -22.2f}, {-20.6f, 3, -22.2f}},
                          {"foundry", "the ramp to the bridge", {-8.7f, 3.4f, -8}, {-8.7f, 4.5f, -5}},
                          {"foundry", "the ladder to the plateau", {-9, 0, -0.6f}, {-11, 4.5f, -0.6f}},
                          {"market", "the end of the screen", {-5.3f, 0, 6.4f}, {-3.6f, 0, 6.4f}},
                          {"market", "the foot of the ramp", {-26, 0, -11}, {-25.6f, 0.6f, -12.6f}}}) {
    SceneObject& level = Create(one.level);
    BuildLevel(level, one.level);
    // The agent is a child of the level, so destroying the level at the end of the round removes
    // it too.
    auto& agent = level.AddChild("Agent").Add<NavAgent>();
    agent.Owner().SetPosition(one.from);
    agent.SetDestination(one.to);
    // What counts is the length of the way found, not the distance between the places. The two
    // sides of the door to the gangway are about 2.5 m apart, so 4 allows a small bend, but no
    // walk through another door.
    EXPECT_LT(agent.RemainingDistance(), 4) << one.past;
    DestroyNow(&level);
  }
}

// The box around an arch includes its opening.
TEST_F(LevelsTest, ShapesThatOnlyStopShotsLetPlayersThrough) {
  SceneObject& arch = Instantiate(TemplateAt("Props/AbbeyArch"));
  EXPECT_TRUE(Physics::Ray({1.25f, 1, -5}, kForward, 10));
  // The same ray as above, but without surfaces. It finds nothing, so what stopped the first ray
  // was a surface and not a solid collider.
  EXPECT_FALSE(Physics::Ray({1.25f, 1, -5}, kForward, 10, {.surfaces = false}));
  // This goes through the middle of the opening, at x = 0, while the rays above meet the stone at
  // x = 1.25.
  EXPECT_FALSE(Physics::Sphere({0, 1, -5}, 0.35f, kForward, 10));
  std::vector<Ref<Collider>> touched;
  Physics::Overlap({0, 1, 0}, 0.35f, touched);
  EXPECT_THAT(touched, testing::IsEmpty());
  EXPECT_TRUE(Physics::Sight().IsFree({0, 1, -5}, {0, 1, 5}));
  DestroyNow(&arch);
}

TEST_F(LevelsTest, MistakesAreReportedWithTheirPlace) {
  // The mistakes are placed to match the messages below. The floor reaches from z = -5 to 5, and
  // so does the wall at x = -6, which cuts off spawns[2] at x = -8. The second block stands around
  // spawns[1]. Nothing stands between spawns[0] and spawns[3], which belong to different teams and
  // share z = 3. The third block has an unknown member.
  const std::string text = R"({
    "blocks": [ { "foot": [0, -1, 0], "size": [30, 1, 10] }, { "foot": [2, 0, 0], "size": [1, 2, 1], "area": -1 },
                { "foot": [12, 3, 0], "size": [4, 1, 4], "colour": "red" } ],
    "walls": [ { "from": [-6, 0, -5], "to": [-6, 0, 5] } ],
    "spawns": [ { "team": "Delta", "at": [0, 0.95, 3] }, { "team": "All", "at": [2, 0.95, 0] },
                { "team": "Recon", "at": [-8, 0.95, 0] }, { "team": "Recon", "at": [6, 0.95, 3] },
                { "team": "All", "at": [2, 0.95, -3] } ],
    "objects": [ { "template": "Props/Barrel", "at": [0, 0, -3] } ],
    "decoration": [ { "name": "Pole", "template": "Props/PennantPole", "at": [0, 0, 4], "detail": "Low" } ] })";
  // Must come before the level is read, because that is when the error is logged.
  ExpectError("test: blocks[2] is left out: has the unknown member colour");
  const PlacedLevel placed = BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  // A superset is enough, so a new kind of check may report more about this level without breaking
  // the test.
  EXPECT_THAT(
      FaultsOf(placed),
      testing::IsSupersetOf<std::string>(
          {"spawns[1] is inside something solid", "spawns[1] can't be reached from spawns[0]",
           "spawns[1] has no way to spawns[0]", "spawns[2] can't be reached from spawns[0]",
           "spawns[2] has no way to spawns[0]", "spawns[4] faces a wall",
           "spawns[0] sees spawns[3] of the other team",
           "Pole at [0.0,0.0,4.0] is in the way, but some quality settings hide it",
           "there are 2 spawns for Recon, but 5 are needed", "there is no Kits/MedKit among the objects",
           "there is no block of the layer ChasePoints, so bots can't chase players"}));
  EXPECT_EQ(placed.plan.faults, 1);
}

// Players can walk into the tower, because it only stops shots. The other props keep them out, although their
// roofs and branches are wider than their boxes.
TEST_F(LevelsTest, PropsInWhichPlayersCannotBeHitAreFound) {
  // The ground's top lies at y = 0, because the box is 1 high and its centre is at -0.5.
  SceneObject& ground = Create("Ground");
  ground.SetPosition({0, -0.5f, 0});
  ground.Add<BoxCollider>().size = {40, 1, 40};
  struct Case {
    const char* prop;
    bool isSafe;
  };
  // isSafe is meant from the view of a player inside the prop, who can't be hit there. True
  // therefore expects places to be found, and false expects none.
  for (const auto& [prop, isSafe] : {Case{"Tower", true}, Case{"SnowPine", false}, Case{"Tree", false},
                                     Case{"BlueTent", false}, Case{"Well", false}, Case{"Stall", false}}) {
    SceneObject& object = Instantiate(TemplateAt(std::string("Props/") + prop));
    EXPECT_EQ(!PlacesWithOneWayShots().empty(), isSafe) << prop;
    // PlacesWithOneWayShots() takes no argument and examines the whole world. If the tower stayed,
    // its places would be found again for the props after it.
    DestroyNow(&object);
  }
}

// A wide field with a low shed, a house with a single door, and an upper floor without stairs.
TEST_F(LevelsTest, TheSurveyFindsLongViewsLowCeilingsAndDeadEnds) {
  // Each part has its own range of x, by which the messages are told apart. The shed covers -22.5
  // to -17.5 with its underside at 1.9. The house covers 16 to 24, and its only gap is 4 m along
  // the western wall, at z = 0. The upper floor covers -14 to -10 with its top at 3.5. Both roofs
  // have the area -1, so they don't count as ground.
  const std::string text = R"({
    "blocks": [ { "foot": [0, -1, 0], "size": [50, 1, 50] }, { "foot": [-20, 1.9, 0], "size": [5, 0.2, 5], "area": -1 },
                { "foot": [20, 2.5, 0], "size": [8, 0.2, 8], "area": -1 },
                { "foot": [-12, 2.5, 20], "size": [4, 1, 4] } ],
    "walls": [ { "from": [16, 0, -4], "to": [24, 0, -4] }, { "from": [16, 0, 4], "to": [24, 0, 4] },
               { "from": [16, 0, -4], "to": [16, 0, 4], "gaps": [ { "at": 4 } ] },
               { "from": [24, 0, -4], "to": [24, 0, 4] } ],
    "spawns": [ { "team": "All", "at": [0, 0.95, -20] } ] })";
  const PlacedLevel placed = BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  const std::vector<std::string> faults = FaultsOf(placed);
  using testing::Contains, testing::StartsWith, testing::AllOf, testing::EndsWith, testing::HasSubstr;
  EXPECT_THAT(faults, Contains(HasSubstr("can be seen from as far as")));
  EXPECT_THAT(faults, Contains(AllOf(StartsWith("[0.0,"), EndsWith("has no cover near it"))));
  // Messages begin with the place, so "[-2" selects x from -20 on, which is under the shed. In the
  // same way "[1" below selects the inside of the house, and "[-1" the upper floor.
  EXPECT_THAT(faults, Contains(AllOf(StartsWith("[-2"), EndsWith("has too low a ceiling"))));
  EXPECT_THAT(faults, Contains(AllOf(StartsWith("[1"), EndsWith("has only one way out"))));
  EXPECT_THAT(faults, testing::Not(Contains(AllOf(StartsWith("[-"), EndsWith("has only one way out")))));
  const auto isCutOff = EndsWith("is ground that can't be reached from spawns[0]");
  // Once means that the upper floor is reported as a whole and not spot by spot. The next line
  // adds that no other ground is cut off, not even the roofs.
  EXPECT_THAT(faults, Contains(AllOf(StartsWith("[-1"), isCutOff)).Times(1));
  EXPECT_THAT(faults, Contains(isCutOff).Times(1));
}

// A wall with a gap that is too narrow for bots, and a ramp that ends too low below its platform for players.
TEST_F(LevelsTest, WaysThatOnlyPlayersOrOnlyBotsCanWalkAreFound) {
  // The wall runs from x = -16 to 16, so a gap 16 m along it lies at x = 0. The field ends at x =
  // -20 and 20, which leaves bots a way around both ends. The platform begins at x = 8 with its
  // top at 2, where the ramp ends at 1.8, so a step of 0.2 remains.
  const std::string text = R"({
    "blocks": [ { "foot": [0, -1, 0], "size": [40, 1, 40] }, { "foot": [12, 0, 14], "size": [8, 2, 4] } ],
    "walls": [ { "from": [-16, 0, 0], "to": [16, 0, 0], "gaps": [ { "at": 16, "width": 0.95 } ] } ],
    "ramps": [ { "from": [3.5, 0, 14], "to": [8, 1.8, 14], "width": 4 } ],
    "spawns": [ { "team": "All", "at": [0, 0.95, -18] } ] })";
  const PlacedLevel placed = BuildLevel(Create("Level"), ReadLevel(text, "test"), "test");
  const std::vector<std::string> faults = FaultsOf(placed);
  using testing::AllOf, testing::Contains, testing::EndsWith, testing::StartsWith;
  // The place in the message is that of the gap, at x = 0. Exactly one message may come from it,
  // although many pairs of spots lie on both sides.
  EXPECT_THAT(faults,
              Contains(AllOf(StartsWith("players walk straight between [0.0,"), EndsWith("long way around")))
                  .Times(1));
  EXPECT_THAT(faults, Contains(StartsWith("bots walk straight from ")).Times(1));
}

}
