/*
 * Lets agents walk over a small baked mesh and checks their paths, speed, turning, avoidance and
 * link crossing. The fixture bakes the ground before a test begins; a test then places agents by
 * their ground point, sets a destination, runs frames and compares the ground point again. Agents
 * move only while frames run, but a path and its length can be read right after the destination is
 * set. Several tests also move or turn the object themselves, to check when the agent gives way
 * and when it takes over again.
 */
#include "engine/navigation/nav_agent.h"

#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "tests/support/world_test.h"

namespace {

// Level ground with a wall that agents must walk around, an area that only crawling agents may use, a
// platform that can only be reached through a link, and another one that can't be reached.
const std::vector<NavBlock> kGround = {
    {.centre = {0, -0.5f, 0}, .size = {30, 1, 30}},
    {.centre = {-5, 1, 3}, .size = {10, 2, 0.1f}, .area = -1},
    {.centre = {-10, 0.05f, -8}, .size = {4, 0.1f, 4}, .area = 1},
    {.centre = {9, 2.9f, 0}, .size = {6, 0.2f, 6}},
    {.centre = {9, 3, 11}, .size = {4, 6, 4}},
};
// The link starts on the ground and ends on top of the platform, whose centre at 2.9 and thickness
// of 0.2 put its surface at a height of 3.
const NavJump kJump{{3, 0, 0}, {7, 3, 0}, true};

constexpr float kTolerance = 0.1f;  // metres

class NavAgentTest : public WorldTest {
 protected:
  NavAgentTest() { EXPECT_THAT(Create("Ground").Add<NavMesh>().Bake(kGround, {kJump}), testing::IsEmpty()); }
  NavAgent& AgentAt(Vec3 ground) {
    SceneObject& figure = Create("Figure");
    // The object sits 0.95 m above the given point and the agent gets the same offset, so GroundOf
    // returns exactly this point until something moves the agent.
    figure.SetPosition(ground + kUp * 0.95f);
    NavAgent& agent = figure.Add<NavAgent>();
    agent.baseOffset = 0.95f;
    return agent;
  }
  static Vec3 GroundOf(const NavAgent& agent) { return agent.Owner().Position() - kUp * agent.baseOffset; }
};

TEST_F(NavAgentTest, PlansImmediatelyAndWalksAroundTheWall) {
  NavAgent& agent = AgentAt({-5, 0, 0});
  agent.SetDestination({-5, 0, 6});
  ASSERT_TRUE(agent.HasPath());
  // The straight distance is 6 m, but the wall reaches from x -10 to 0. The shortest way around
  // its end at x 0 is twice the root of 5² + 3², about 11.7 m, and keeping clear of the wall adds
  // a little.
  EXPECT_GT(agent.RemainingDistance(), 11);
  EXPECT_LT(agent.RemainingDistance(), 14);

  float fastest = 0;
  for (int frame = 0; frame < 400 && agent.HasPath(); ++frame) {
    Play(0.02f);
    // The top speed is collected during the walk because the velocity is zero again once the agent
    // has arrived.
    fastest = std::max(fastest, Length(agent.Velocity()));
    const Vec3 place = GroundOf(agent);
    EXPECT_FALSE(place.x > -10 && place.x < 0 && std::abs(place.z - 3) < 0.3f)
        << "the agent is inside the wall at x " << place.x;
  }
  EXPECT_NEAR(fastest, agent.speed, 0.05f);
  EXPECT_LT(Distance(GroundOf(agent), {-5, 0, 6}), kTolerance);
  EXPECT_EQ(agent.Velocity(), Vec3(0));
}

TEST_F(NavAgentTest, PathsLeadToTheGoalOrNearIt) {
  struct Case {
    const char* what;
    Vec3 goal, end;
  };
  // Goals off the mesh lead to the closest place that can be reached, about 0.4 m from an edge:
  // the ground ends at z -15, so the path ends at -14.6, and the block under the last goal begins
  // at z 9, so the path ends at 8.6.
  for (const Case& one :
       {Case{"its own place", {0, 0, -5}, {0, 0, -5}}, Case{"above the ground", {4, 1.5f, -5}, {4, 0, -5}},
        Case{"outside the level", {0, 0, -40}, {0, 0, -14.6f}},
        Case{"on the platform that nothing reaches", {9, 6, 9.5f}, {9, 0, 8.6f}}}) {
    SCOPED_TRACE(one.what);
    NavAgent& agent = AgentAt({0, 0, -5});
    agent.stopped = true;  // a stopped agent calculates its path, too
    agent.SetDestination(one.goal);
    EXPECT_TRUE(agent.HasPath());
    EXPECT_NEAR(agent.RemainingDistance(), Distance({0, 0, -5}, one.end), 0.3f);
    agent.stopped = false;
    Play(8);
    EXPECT_LT(Distance(GroundOf(agent), one.end), 0.3f) << GroundOf(agent).x << " " << GroundOf(agent).z;
    EXPECT_FALSE(agent.HasPath());
    // Without a path the distance is infinite rather than 0, so code that waits for a small
    // distance must ask for the path as well.
    EXPECT_EQ(agent.RemainingDistance(), kInfinity);
    // The first agent ends exactly where the next one starts, so it has to be gone by then.
    DestroyNow(&agent.Owner());
  }
}

TEST_F(NavAgentTest, APathToTheOwnPositionLastsOneFrame) {
  NavAgent& agent = AgentAt({0, 0, -5});
  agent.SetDestination({0, 0, -5});
  Play(0.02f);
  EXPECT_TRUE(agent.HasPath());
  EXPECT_LT(agent.RemainingDistance(), 0.05f);
  // Units that chase someone set the goal in every frame, and need a path each time.
  agent.SetDestination({0, 0, -5});
  Play(0.02f);
  EXPECT_TRUE(agent.HasPath());
  Play(0.02f);
  EXPECT_FALSE(agent.HasPath());
}

TEST_F(NavAgentTest, CanStopAndContinue) {
  NavAgent& agent = AgentAt({-8, 0, -3});
  agent.SetDestination({8, 0, -3});
  Play(1);
  agent.stopped = true;
  // The place is recorded after one frame, so that the agent has already taken notice of the stop.
  Play(0.02f);
  const Vec3 place = GroundOf(agent);
  Play(1);
  EXPECT_EQ(GroundOf(agent), place);
  EXPECT_TRUE(agent.HasPath());
  agent.stopped = false;
  Play(5);
  EXPECT_LT(Distance(GroundOf(agent), {8, 0, -3}), kTolerance);
}

TEST_F(NavAgentTest, ContinuesFromWhereOtherCodeMovesIt) {
  NavAgent& agent = AgentAt({0, 0, -5});
  // The height of 1.2 differs from the agent's offset of 0.95, so this would also show an agent
  // that merely pulls its object down to the mesh.
  agent.Owner().SetPosition({5, 1.2f, -7});
  Play(0.1f);
  EXPECT_EQ(agent.Owner().Position(), Vec3(5, 1.2f, -7))
      << "an agent without a path must not move its object";

  agent.SetDestination({5, 0, 5});
  EXPECT_NEAR(agent.RemainingDistance(), 12, 0.2f);
  for (int frame = 0; frame < 20; ++frame) {
    // The last round sets 109 degrees and then runs a frame. The angle must still be 109
    // afterwards, so the agent must not turn its object in a frame in which other code did. The
    // path leads along z, which is angle 0.
    agent.Owner().SetEulerAngles({0, 90.0f + static_cast<float>(frame), 0});  // other code turns the agent
    Play(0.02f);
  }
  EXPECT_NEAR(agent.Owner().EulerAngles().y, 109, 0.1f);
  Play(1);
  EXPECT_LT(std::abs(DeltaAngle(agent.Owner().EulerAngles().y, 0)), 5)
      << "the agent must turn towards its path again";

  agent.Owner().SetPosition({-10, 0.95f, -3});  // other code moves the agent: it continues from there
  Play(0.02f);
  EXPECT_TRUE(agent.HasPath());
  Play(8);
  EXPECT_LT(Distance(GroundOf(agent), {5, 0, 5}), kTolerance);

  // This is far beyond the ground, which ends at x 15. An agent that has lost the mesh also gets
  // no path from a new destination.
  agent.Owner().SetPosition({100, 0, 0});
  Play(0.02f);
  EXPECT_FALSE(agent.OnMesh());
  agent.SetDestination({0, 0, 0});
  EXPECT_FALSE(agent.HasPath());
}

TEST_F(NavAgentTest, ADisabledAgentIsntOnTheMesh) {
  NavAgent& agent = AgentAt({0, 3, -5});
  EXPECT_TRUE(agent.OnMesh()) << "the mesh must be found at up to 4 m";
  agent.SetDestination({5, 0, -5});
  // Disabling drops the path for good: enabling finds the mesh again, but the destination has to
  // be set anew.
  agent.SetEnabled(false);
  EXPECT_FALSE(agent.OnMesh());
  EXPECT_FALSE(agent.HasPath());
  agent.SetEnabled(true);
  EXPECT_TRUE(agent.OnMesh());
  EXPECT_FALSE(agent.HasPath());
}

TEST_F(NavAgentTest, OtherCodeCanMoveTheAgentAcrossALink) {
  NavAgent& agent = AgentAt({-5, 0, 0});
  agent.SetDestination({10, 3, 1});
  int framesAtLink = 0;
  for (int frame = 0; frame < 300 && !agent.Link(); ++frame) Play(0.02f);
  ASSERT_TRUE(agent.Link());
  EXPECT_LT(Distance(agent.Link()->end, {7, 3, 0}), kTolerance);
  EXPECT_LT(Distance(GroundOf(agent), agent.Link()->start), kTolerance)
      << "the agent must wait at the start of the link";

  // Other code takes over by these two settings and gives control back by FinishLink, followed by
  // resetting both. Until then the agent keeps its path and still counts as being on the mesh,
  // even in mid-air.
  agent.crossesLinks = false;
  agent.stopped = true;
  // This has to be a copy, because the end is still needed after FinishLink has cleared the
  // agent's link.
  const NavLink link = *agent.Link();
  for (; framesAtLink < 30; ++framesAtLink) {
    const float share = static_cast<float>(framesAtLink) / 30;
    // The curve adds nothing at the start and 8 * 0.25 = 2 m halfway. The last round stops at a
    // share of 29/30, still short of the end, so FinishLink itself must put the agent there.
    const Vec3 place = Lerp(link.start, link.end, share) + kUp * (8 * (share - share * share) + 0.95f);
    agent.Owner().SetPosition(place);
    Play(0.02f);
    ASSERT_EQ(agent.Owner().Position(), place)
        << "the agent must not move its object while other code crosses the link";
    ASSERT_TRUE(agent.OnMesh());
    ASSERT_TRUE(agent.HasPath());
  }
  agent.FinishLink();
  EXPECT_FALSE(agent.Link());
  EXPECT_LT(Distance(GroundOf(agent), link.end), kTolerance);
  agent.stopped = false;
  agent.crossesLinks = true;
  Play(3);
  EXPECT_LT(Distance(GroundOf(agent), {10, 3, 1}), kTolerance);

  agent.SetDestination({-2, 0, 0});  // the agent crosses the link on its own, in this direction, too
  Play(12);
  EXPECT_LT(Distance(GroundOf(agent), {-2, 0, 0}), kTolerance);
}

// The way onto the ramp leads around its lower corner, where the mesh has an angle of less than 90 degrees.
TEST_F(NavAgentTest, CornersDontSlowItDown) {
  const Quat beside = Euler(0, 60, 0), ramp = beside * Euler(0, 0, 10);
  // Shifting the slab down by half its thickness before the rotation makes its upper side pass
  // through the origin, so that its lower edge meets the ground there.
  Create("Hill").Add<NavMesh>().Bake(
      {{.centre = {0, -0.5f, 0}, .size = {40, 1, 40}},
       {.centre = ramp * Vec3(5, -0.1f, 0), .size = {10, 0.2f, 3}, .rotation = ramp}});
  const Vec3 goal = ramp * Vec3(5, 0, 1);
  // The starts lie 5 cm apart beside the ramp, so frames end at different distances from the
  // corner. The walk is roughly 10 m long and takes about 2 s at 5.4 m/s, while 120 frames allow 4
  // s. An agent that circles or crawls at the corner runs out of time.
  for (int i = 0; i < 20; ++i) {
    NavAgent& agent = AgentAt(beside * Vec3(4 + 0.05f * static_cast<float>(i), 0, 2.2f));
    agent.speed = 5.4f, agent.acceleration = 40;
    agent.SetDestination(goal);
    for (int frame = 0; frame < 120 && agent.HasPath(); ++frame) Frame::Run(1.0f / 30);
    EXPECT_LT(Distance(GroundOf(agent), goal), 0.3f) << "walk " << i;
    DestroyNow(&agent.Owner());
  }
}

// An agent that brakes hard may stop exactly at the start of the link.
TEST_F(NavAgentTest, LinksDontSlowItDown) {
  for (const float speed : {4.0f, 6.0f, 8.0f}) {
    NavAgent& agent = AgentAt({-5, 0, 0});
    agent.speed = speed, agent.acceleration = 1000;
    agent.SetDestination({10, 3, 1});
    // The way is about 16 m: 8 to the link, 5 across it and 3 on the platform. At 4 m/s this takes
    // 4 of the 6 s, so an agent that gets stuck at the link fails.
    for (int frame = 0; frame < 180 && agent.HasPath(); ++frame) Frame::Run(1.0f / 30);
    EXPECT_LT(Distance(GroundOf(agent), {10, 3, 1}), kTolerance) << speed;
    DestroyNow(&agent.Owner());
  }
}

TEST_F(NavAgentTest, TurnsUprightWhileWalking) {
  NavAgent& agent = AgentAt({-8, 0, -3});
  agent.Owner().SetEulerAngles({-50, 200, 10});  // like after shooting at someone on a platform
  agent.SetDestination({8, 0, -3});
  Play(0.04f);
  EXPECT_LT(agent.Owner().Up().y, 0.9f) << "the agent must turn upright gradually";
  Play(1);
  EXPECT_TRUE(Near(agent.Owner().Rotation(), Euler(0, 90, 0)));
}

TEST_F(NavAgentTest, StaysOnTheGroundAlongTheEdgeOfARamp) {
  constexpr float kSlope = 20;
  Create("Hill").Add<NavMesh>().Bake(
      {{.centre = {-10, -0.5f, 0}, .size = {20, 1, 40}},
       {.centre = {-3.2f, 1.05f, -4}, .size = {4, 2.1f, 3}},
       {.centre = {-8, 1, -4}, .size = {6, 0.2f, 3}, .rotation = Euler(0, 0, kSlope)}});
  NavAgent& agent = AgentAt({-4, 2.1f, -2.5f});
  agent.SetDestination({-9, 2.5f, -1.5f});  // next to the ramp, so the agent walks along its edge
  for (int frame = 0; frame < 300 && agent.HasPath(); ++frame) {
    Play(0.02f);
    const Vec3 place = GroundOf(agent);
    // Height of the ramp's upper side at this x: the centre is at x -8 and height 1, half the
    // thickness is measured along the tilt, and the rest follows the slope. At x -9 this gives
    // about 0.74. Near the block at the top the ramp would exceed 2.1, where the block's surface
    // takes over.
    const float ramp =
        1 + 0.1f / std::cos(glm::radians(kSlope)) + (place.x + 8) * std::tan(glm::radians(kSlope));
    ASSERT_NEAR(place.y, std::min(ramp, 2.1f), 0.15f) << "at x " << place.x;
  }
  EXPECT_FALSE(agent.HasPath());
  EXPECT_NEAR(GroundOf(agent).z, -2.8f, kTolerance);
}

TEST_F(NavAgentTest, AgentsCanPassEachOther) {
  NavAgent& one = AgentAt({-6, 0, -5});
  NavAgent& other = AgentAt({6, 0, -5});
  // This one stands in the way of both others. It has no destination, so it must not be pushed
  // aside.
  NavAgent& standing = AgentAt({3, 0, -5});
  one.SetDestination({6, 0, -5});
  other.SetDestination({-6, 0, -5});
  float nearest = kInfinity, fastest = 0;
  for (int frame = 0; frame < 300; ++frame) {
    Play(0.02f);
    nearest = std::min(nearest, Distance(GroundOf(one), GroundOf(other)));
    fastest = std::max(fastest, Length(one.Velocity()));
  }
  EXPECT_GT(nearest, 0.5f);
  EXPECT_LT(fastest, one.speed + 0.01f) << "an agent got faster by avoiding others";
  EXPECT_EQ(GroundOf(standing), Vec3(3, 0, -5));
  EXPECT_LT(Distance(GroundOf(one), {6, 0, -5}), kTolerance);
  EXPECT_LT(Distance(GroundOf(other), {-6, 0, -5}), kTolerance);
}

TEST_F(NavAgentTest, PointsOnTheMeshHaveTheirArea) {
  const auto crawling = NearestOnMesh({-10, 0, -8}, 2);
  ASSERT_TRUE(crawling);
  // The mesh reports areas as bits: area 1 of the block comes back as 2, and ordinary ground, area
  // 0, as 1. The last argument below takes such bits and leaves out the crawling area, whose edge
  // is 2 m from its middle.
  EXPECT_EQ(crawling->area, 2u);
  EXPECT_NEAR(crawling->position.y, 0.1f, 0.02f);
  const auto upright = NearestOnMesh({-10, 0, -8}, 4, 1);
  ASSERT_TRUE(upright);
  EXPECT_EQ(upright->area, 1u);
  EXPECT_GT(Distance(upright->position, {-10, 0, -8}), 1.8f);
  EXPECT_FALSE(NearestOnMesh({0, 20, 0}, 5));
  EXPECT_FALSE(NearestOnMesh({-5, 1, 3}, 0.2f)) << "there must be no mesh inside the wall";
}

}
