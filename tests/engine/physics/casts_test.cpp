/*
 * Checks rays, sphere casts, overlaps and lines of sight against a known row of objects, and some
 * of the shape functions directly. The fixture builds the row along z for each test, so most
 * expected distances can be worked out from its faces. Tests that need other objects add them
 * beside the row or further along it. Many of them move an object and cast again without playing a
 * frame, which holds the casts to the current poses rather than those of the last step.
 */
#include "engine/physics/casts.h"

#include "engine/base/random.h"
#include "engine/physics/collider_group.h"
#include "engine/physics/rigid_body.h"
#include "engine/physics/shape.h"
#include "engine/physics/surface_collider.h"
#include "tests/support/blocks.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

// One millimetre, in the units of the casts' distances.
constexpr float kExact = 1e-3f;

// Keeps the order of the hits, so comparing the names with ElementsAre checks the sorting, too.
template <class Hits>
std::vector<std::string> Names(const Hits& hits) {
  std::vector<std::string> names;
  for (const CastHit& hit : hits) names.push_back(hit.collider->Owner().name);
  return names;
}

class CastsTest : public WorldTest {
 protected:
  // Objects along the z axis: a pane at 2, a ladder's trigger at 3, a ball at 5, a capsule at 8, a wall at 10
  // that is only hit by casts for layer 11, and a slope at 12.
  CastsTest() {
    // The faces are at 1.95 and 2.05, from which many distances below follow.
    Place("Pane", {0, 0, 2}).Add<BoxCollider>().size = {2, 2, 0.1f};
    auto& ladder = Place("Ladder", {0, 0, 3}).Add<BoxCollider>();
    ladder.trigger = true;
    Place("Ball", {0, 0, 5}).Add<SphereCollider>().radius = 1;
    auto& pillar = Place("Pillar", {0, 0, 8}).Add<CapsuleCollider>();
    pillar.radius = 0.5f;
    // Includes the round ends: the top is at y = 2, so a ray down from y = 5 meets it after 3.
    pillar.height = 4;
    Place("Unseen", {0, 0, 10}).Add<BoxCollider>().castsOnly = true;
    FindByName("Unseen")->layer = 11;
    SceneObject& slope = Place("Slope", {0, 0, 12});
    // The turned cube shows its edge at 12 - 1.414 = 10.586. A ray 0.2 above the axis meets the
    // slanted side 0.2 further on, at 10.786.
    slope.SetEulerAngles({45, 0, 0});
    slope.Add<BoxCollider>().size = {2, 2, 2};
  }

  static SceneObject& Place(const std::string& name, Vec3 at) {
    SceneObject& object = Create(name);
    object.SetPosition(at);
    return object;
  }
};

TEST_F(CastsTest, CollidersFollowTheirNewParentAndItsBody) {
  SceneObject &first = Place("First", {0, 0, -5}), &second = Place("Second", {0, 0, -5});
  auto& body = second.Add<RigidBody>();
  body.kinematic = true;
  SceneObject& part = first.AddChild("Part");
  part.Add<BoxCollider>();
  // Casts anew on each call, away from the fixture's row. The part's near side is half a metre
  // before its centre, which gives 4.5 at z = -5.
  const auto met = [] { return Physics::Ray({0, 0, 0}, {0, 0, -1}, 50); };
  ASSERT_TRUE(met());
  EXPECT_NEAR(met()->distance, 4.5f, kExact);
  EXPECT_FALSE(met()->body);
  // Both parents stand at the same place, so the part doesn't jump here. Moving them apart then
  // shows which one it follows: 7.5 belongs to the second, 19.5 would belong to the first.
  part.SetParent(&second);
  second.SetPosition({0, 0, -8});
  first.SetPosition({0, 0, -20});
  ASSERT_TRUE(met());
  EXPECT_NEAR(met()->distance, 7.5f, kExact);
  EXPECT_EQ(met()->body, &body);
  // The collider is still hit without its body, but the hit no longer names one.
  body.SetEnabled(false);
  EXPECT_FALSE(met()->body);
  Destroy(&second);
  Play(0.1f);
  // Moving the former parent back must not bring the destroyed part with it.
  first.SetPosition({0, 0, -5});
  EXPECT_FALSE(met());
}

// Along the edge between two sides of a pyramid.
TEST_F(CastsTest, NoRayPassesBetweenTheTrianglesOfASurface) {
  const std::vector<Vec3> points{
      {-0.25f, 0, -0.25f}, {0.25f, 0, -0.25f}, {0.25f, 0, 0.25f}, {-0.25f, 0, 0.25f}, {0, 2, 0}};
  // Three indices make a triangle: four sides that meet in point 4, then two halves of the base.
  const Surface pyramid(points, {0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0, 0, 1, 2, 0, 2, 3});
  constexpr int kRays = 1000;
  int passed = 0;
  for (int i = 1; i < kRays; ++i) {
    // Runs up the edge from a corner of the base to the tip, without the two ends.
    const Vec3 edge = Lerp(points[1], points[4], static_cast<float>(i) / kRays);
    // The tilt varies from -0.3 to 0.3 and the z part from 0.6 to 1.4. With x at -1, both sides at
    // this edge face the ray, so each ray has to hit one of them.
    const Vec3 way =
        Normalize(Vec3(-1, static_cast<float>(i % 7 - 3) * 0.1f, 1 + static_cast<float>(i % 5 - 2) * 0.2f));
    // Starts 30 m before the edge and may go 40 m, so it reaches well beyond the edge. Each miss
    // adds one.
    passed += !pyramid.Ray(edge - way * 30.0f, way, 0, 40);
  }
  EXPECT_EQ(passed, 0);
}

// A pyramid of half the box's width that is twice as high, stretched to twice its width and turned.
TEST_F(CastsTest, RaysHitASurfaceWhereBodiesHitItsBox) {
  SceneObject& object = Create("Pyramid");
  // Stays inactive until the surface and the centre are set, so the collider first takes part when
  // it is complete.
  object.SetActive(false);
  object.SetPosition({0, 20, 0});
  object.SetEulerAngles({0, 90, 0});
  // The scale doubles the local x axis, which the turn lays along the world's z axis. The pyramid
  // then reaches 0.5 along z and 0.25 along x, and its box 1 and 0.5. The box spans heights 20 to
  // 21, the pyramid 20 to 22.
  object.SetLocalScale({2, 1, 1});
  auto& pyramid = object.Add<SurfaceCollider>();
  const std::vector<Vec3> points{
      {-0.25f, 0, -0.25f}, {0.25f, 0, -0.25f}, {0.25f, 0, 0.25f}, {-0.25f, 0, 0.25f}, {0, 2, 0}};
  pyramid.surface = std::make_shared<Surface>(
      points, std::vector<std::uint32_t>{0, 4, 1, 1, 4, 2, 2, 4, 3, 3, 4, 0, 0, 1, 2, 0, 2, 3});
  pyramid.centre = {0, 0.5f, 0};
  object.SetActive(true);

  const auto down = [](float x, float z) { return Physics::Ray({x, 25, z}, -kUp, 50); };
  ASSERT_TRUE(down(0, 0.25f));
  // Halfway from the middle to the foot of a side, the pyramid has half its height of 2, so the
  // ray ends at 20 + 1.
  EXPECT_NEAR(down(0, 0.25f)->point.y, 21, kExact);
  EXPECT_NEAR(Angle(down(0, 0.25f)->normal, Vec3(0, 0.5f, 2)), 0, 0.1f);
  EXPECT_FALSE(down(0, 0.55f));
  EXPECT_FALSE(down(0.3f, 0));
  EXPECT_TRUE(Physics::Ray({0, 21.8f, -5}, kForward, 50)) << "above the box";
  EXPECT_FALSE(Physics::Ray({0, 21, 0}, kForward, 50)) << "from inside";
  // Within the box but beside the pyramid. Sphere casts, and rays that ask for no surfaces, have
  // to stop on the box's top at 21.
  const Vec3 corner{0.4f, 25, 0.9f};
  for (const auto& body :
       {Physics::Sphere(corner, 0.01f, -kUp, 50), Physics::Ray(corner, -kUp, 50, {.surfaces = false})}) {
    ASSERT_TRUE(body);
    EXPECT_NEAR(body->point.y, 21, kExact);
  }
}

TEST_F(CastsTest, ARayAlmostParallelToABoxMissesIt) {
  WorldShape box;
  box.centre = {0, 5, 10};
  box.half = {1, 1, 1};
  // The y part isn't zero, but its reciprocal of 5e39 is beyond the largest float of about 3.4e38,
  // so dividing by it gives infinity. The ray stays at y = 0 while the box spans 4 to 6; the
  // second one runs within that span.
  EXPECT_FALSE(RayHit(box, {0, 0, 0}, {0, -2e-40f, 1}, 100));
  EXPECT_TRUE(RayHit(box, {0, 4.5f, 0}, {0, -2e-40f, 1}, 100));
}

// A player inside a moving platform is pushed out like this.
TEST_F(CastsTest, OverlapsWithABoxAreLeftTheShortestWay) {
  struct Case {
    Segment line;
    Vec3 normal;
    float depth;
  };
  const float slant = std::sqrt(0.5f);
  // The first two lines are 0.3 inside a side. The third has both ends outside and cuts across the
  // edge at (1, 1): its x and y add up to 1.8 instead of 2, so the way out is diagonal and 0.2 /
  // sqrt(2) long.
  const Case cases[] = {{{{0.7f, -0.5f, 0}, {0.7f, 0.5f, 0}}, {1, 0, 0}, 0.3f},
                        {{{-0.7f, -0.5f, 0}, {-0.7f, 0.5f, 0}}, {-1, 0, 0}, 0.3f},
                        {{{0.4f, 1.4f, 0}, {1.4f, 0.4f, 0}}, {slant, slant, 0}, 0.2f * slant}};
  WorldShape box;
  box.half = {1, 1, 1};
  for (const Case& one : cases) {
    const Gap gap = GapBetween(box, one.line);
    // Inside the box the distance is negative, and the normal tells which way leads out.
    EXPECT_NEAR(gap.distance, -one.depth, kExact);
    EXPECT_LT(Distance(gap.normal, one.normal), kExact);
  }
}

TEST_F(CastsTest, RotatedBoxesOverlapUpToTheirCorners) {
  WorldShape box, turned;
  box.half = turned.half = {1, 1, 1};
  turned.axes = glm::mat3_cast(Euler(0, 45, 0));
  // Along x the turned box reaches 1.414 and the other one 1, so they part at 2.414. In the last
  // case they overlap along x and z, but along the diagonal the turned side begins at 2.475 - 1 =
  // 1.475, beyond the corner at 1.414. Only the turned box's own axes show that gap.
  for (const auto& [place, overlap] :
       {std::pair(Vec3{2.4f, 0, 0}, true), {{2.43f, 0, 0}, false}, {{1.75f, 0, 1.75f}, false}}) {
    turned.centre = place;
    EXPECT_EQ(Overlap(box, turned), overlap) << place.x;
  }
}

TEST_F(CastsTest, ARayReportsItsNearestHit) {
  struct Case {
    const char* what;
    Vec3 from, direction;
    float length;
    CastFilter filter;
    const char* met;  // null: nothing is hit
    float distance = 0;
    Vec3 normal{0, 0, -1};
  };
  // Distances count from the start of the ray. Beside the ball, at x = 0.99, its surface is sqrt(1
  // - 0.98) = 0.141 before its centre, so the ray from 2.2 meets it after 5 - 0.141 - 2.2 = 2.659.
  // A ray that starts inside a collider, or on its surface, goes on to the next one.
  const Case cases[] = {
      {"near side", {0, 0, 0}, {0, 0, 1}, 50, {}, "Pane", 1.95f},
      {"any length of direction", {0, 0, 0}, {0, 0, 0.01f}, 50, {}, "Pane", 1.95f},
      {"too short", {0, 0, 0}, {0, 0, 1}, 1.9f, {}, nullptr},
      {"no direction", {0, 0, 0}, {0, 0, 0}, 50, {}, nullptr},
      {"no length", {0, 0, 0}, {0, 0, 1}, 0, {}, nullptr},
      {"infinite", {0, 0, 0}, {0, 0, 1}, kInfinity, {}, "Pane", 1.95f},
      {"on from the struck point", {0, 0, 1.95f}, {0, 0, 1}, 50, {}, "Ball", 2.05f},
      {"from inside", {0, 0, 2}, {0, 0, 1}, 50, {}, "Ball", 2},
      {"triggers on request", {0, 0, 2.2f}, {0, 0, 1}, 50, {kCastLayers, true, {}}, "Ladder", 0.3f},
      {"skipped", {0, 0, 2.2f}, {0, 0, 1}, 50, {kCastLayers, false, FindByName("Ball")}, "Pillar", 5.3f},
      {"beside the ball", {0.99f, 0, 2.2f}, {0, 0, 1}, 5, {}, "Ball", 2.659f, {0.99f, 0, -0.141f}},
      {"the pillar's cap", {0, 5, 8}, {0, -1, 0}, 50, {}, "Pillar", 3, {0, 1, 0}},
      {"a named layer", {0, 0, 9}, {0, 0, 1}, 50, {LayerBit(11), false, {}}, "Unseen", 0.5f},
      {"a turned box", {0, 0.2f, 9}, {0, 0, 1}, 50, {}, "Slope", 1.786f, {0, 0.707f, -0.707f}},
      {"backwards", {0, 0, 4.5f}, {0, 0, -1}, 50, {}, "Pane", 2.45f, {0, 0, 1}},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(one.what);
    const auto hit = Physics::Ray(one.from, one.direction, one.length, one.filter);
    ASSERT_EQ(hit.has_value(), one.met != nullptr);
    if (!hit) continue;
    EXPECT_EQ(hit->collider->Owner().name, one.met);
    EXPECT_NEAR(hit->distance, one.distance, kExact);
    // The direction is normalized here because distances are in metres, however long the given
    // direction is.
    EXPECT_LT(Distance(hit->point, one.from + Normalize(one.direction) * one.distance), 2 * kExact);
    EXPECT_LT(Distance(hit->normal, one.normal), 0.01f);
  }
}

TEST_F(CastsTest, HitsAreSortedByDistanceThenByAge) {
  // Fills the same space as the pane, so the two tie in both directions. The older one comes first
  // each time, even where the rest of the order is reversed.
  SceneObject& twin = Place("Twin", {0, 0, 2});
  twin.Add<BoxCollider>().size = {2, 2, 0.1f};
  std::vector<CastHit> hits;
  Physics::AllOnRay({0, 0, 0}, {0, 0, 3}, 100, hits);
  EXPECT_THAT(Names(hits), ElementsAre("Pane", "Twin", "Ball", "Pillar", "Slope"));
  // Uses the same list again; the call has to replace the earlier hits, not add to them.
  Physics::AllOnRay({0, 0, 100}, {0, 0, -1}, 100, hits);
  EXPECT_THAT(Names(hits), ElementsAre("Slope", "Pillar", "Ball", "Pane", "Twin"));
}

TEST_F(CastsTest, TheNearestHitIsTheFirstOfAllHits) {
  // A fixed seed, so a failure that names a ray can be repeated.
  Random dice(3);
  const auto somewhere = [&](float within) {
    return Vec3{dice.Between(-within, within), dice.Between(-within, within), dice.Between(-within, within)};
  };
  for (int i = 0; i < 200; ++i) {
    // Rounded, so that many objects are hit at the same distance.
    SceneObject& thing = Place("Thing", glm::round(somewhere(10)));
    if (i % 4 == 0) thing.Add<RigidBody>().kinematic = true;
    // Whole numbers from 1 to 5, so no size is zero or negative.
    thing.Add<BoxCollider>().size = glm::round(somewhere(2)) + 3.0f;
  }
  std::vector<CastHit> all;
  for (int i = 0; i < 500; ++i) {
    // Each third ray runs along z from whole coordinates, where ties are frequent; the others take
    // a random direction.
    const Vec3 from = glm::round(somewhere(15)), way = i % 3 ? somewhere(1) : kForward;
    const float length = i % 2 ? 12 : kInfinity;
    Physics::AllOnRay(from, way, length, all);
    const auto nearest = Physics::Ray(from, way, length);
    ASSERT_EQ(nearest.has_value(), !all.empty()) << "ray " << i;
    if (!nearest) continue;
    // Compares the collider and not the distance, so a single cast has to settle ties in the same
    // way as the sorted list.
    EXPECT_EQ(nearest->collider, all.front().collider) << "ray " << i;
  }
}

TEST_F(CastsTest, TheViewIsFreeUpToTheFirstObstacle) {
  // One object answers several questions, so no answer may depend on those before it. IsFree takes
  // two points, not a direction.
  Physics::Sight sight;
  EXPECT_TRUE(sight.IsFree({0, 0, 0}, {0, 0, 1.9f}));
  EXPECT_FALSE(sight.IsFree({0, 0, 0}, {0, 0, 2.5f}));
  EXPECT_TRUE(sight.IsFree({0, 0, 2.5f}, {0, 0, 3.9f})) << "triggers must not block the view";
  EXPECT_FALSE(sight.IsFree({0, 0, 9}, {0, 0, 2.5f}));
}

TEST_F(CastsTest, SpheresReportWhatTheyTouchAtTheStart) {
  std::vector<CastHit> hits;
  // The sphere reaches from 0.9 to 2.1 and so touches the pane before it moves. Such a hit has
  // distance 0 and the nearest point of the collider. The ball follows after 4 - 0.6 - 1.5 = 1.9.
  Physics::AllOnSphere({0, 0, 1.5f}, 0.6f, {0, 0, 1}, kInfinity, hits);
  ASSERT_THAT(Names(hits), ElementsAre("Pane", "Ball", "Pillar", "Slope"));
  EXPECT_EQ(hits[0].distance, 0);
  EXPECT_LT(Distance(hits[0].point, {0, 0, 1.95f}), kExact);
  EXPECT_NEAR(hits[1].distance, 1.9f, kExact);

  // Unlike the list, the single cast passes over what the sphere touches at its start.
  const auto first = Physics::Sphere({0, 0, 1.5f}, 0.6f, {0, 0, 1}, kInfinity);
  ASSERT_TRUE(first);
  EXPECT_EQ(first->collider->Owner().name, "Ball");
  EXPECT_NEAR(first->distance, 1.9f, kExact);
  EXPECT_FALSE(Physics::Sphere({0, 0, 1.5f}, 0.6f, {0, 0, -1}, kInfinity));
}

TEST_F(CastsTest, OverlappingCollidersAreSortedByDistance) {
  std::vector<Ref<Collider>> found;
  // Distance is measured to the surface: the ball is 0.5 away and the pane 1.45. The ladder
  // surrounds the point but is a trigger, so it is left out.
  Physics::Overlap({0, 0, 3.5f}, 1.6f, found);
  ASSERT_EQ(found.size(), 2u);
  EXPECT_EQ(found[0]->Owner().name, "Ball");
  EXPECT_EQ(found[1]->Owner().name, "Pane");
  // Nothing is found here, and the list must not keep the two earlier entries.
  Physics::Overlap({0, 0, 3.2f}, 0.1f, found);
  EXPECT_THAT(found, IsEmpty());
}

TEST_F(CastsTest, CastsUseTheCurrentPoses) {
  SceneObject& root = Create("Figure");
  root.SetPosition({20, 0.95f, 0});
  const TestFigure figure = BuildTestFigure(root);
  const Vec3 from{20, 1.75f, -5};
  const auto head = Physics::Ray(from, kForward, 50);
  ASSERT_TRUE(head);
  EXPECT_EQ(head->object, &figure.Bone("Head"));
  EXPECT_EQ(head->body, figure.Bone("Head").Get<RigidBody>());

  figure.Bone("Chest").Turn({0, 0, 90});  // this moves the head, too
  EXPECT_FALSE(Physics::Ray(from, kForward, 50));
  figure.Bone("Chest").Turn({0, 0, -90});
  EXPECT_TRUE(Physics::Ray(from, kForward, 50));
  // Ignoring the root leaves out the bones below it as well.
  EXPECT_FALSE(Physics::Ray(from, kForward, 50, {kCastLayers, false, &root}));
  figure.Bone("Head").Get<BoxCollider>()->size = Vec3{0.01f};
  EXPECT_FALSE(Physics::Ray({20, 1.8f, -5}, kForward, 50));
  root.SetActive(false);
  EXPECT_FALSE(Physics::Ray({20, 0.9f, -5}, kForward, 50));
}

// The colliders of a group are only updated when something comes close.
TEST_F(CastsTest, CastsUseTheCurrentPosesOfAGroup) {
  SceneObject &figure = Place("Figure", {20, 0, 0}), &hand = figure.AddChild("Hand");
  figure.Add<ColliderGroup>().reach = 2;
  hand.SetLocalPosition({1, 0, 0});
  hand.Add<BoxCollider>();
  auto& body = hand.Add<RigidBody>();
  body.kinematic = true;
  // Casts along z from 5 m before the place to 5 m behind it, so a hit means that the hand covers
  // this x and y.
  const auto metAt = [](Vec3 place) {
    return Physics::Ray(place - kForward * 5.0f, kForward, 10).has_value();
  };
  EXPECT_TRUE(metAt({21, 0, 0}));
  figure.SetPosition({40, 0, 0});
  EXPECT_FALSE(metAt({21, 0, 0}));
  EXPECT_TRUE(metAt({41, 0, 0}));
  // The turn carries the hand from beside the figure to above it, from (41, 0) to (40, 1).
  figure.SetEulerAngles({0, 0, 90});
  EXPECT_FALSE(metAt({41, 0, 0}));
  EXPECT_TRUE(metAt({40, 1, 0}));

  body.kinematic = false;
  Play(1);  // falls out of the group's reach
  ASSERT_LT(hand.Position().y, -3);
  EXPECT_TRUE(metAt(hand.Position()));

  // Stops the fall, so the hand stays where it is put. Having left its parent, it must outlive the
  // group and be found without it.
  body.kinematic = true;
  hand.SetParent(nullptr);
  Destroy(&figure);
  Play(0.1f);
  hand.SetPosition({60, 0, 0});
  EXPECT_TRUE(metAt({60, 0, 0}));
}

}
