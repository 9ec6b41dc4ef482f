// Props in levels that carry players, let them climb, or break.
#include "content/content.h"
#include "content/match/maps.h"
#include "engine/level/build_level.h"
#include "engine/level/path_follower.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/arena/ladders.h"
#include "game/match/arena/movers.h"
#include "game/match/player/player_settings.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/destructible_object.h"
#include "tests/game/match/player/movement_test.h"

namespace {

// Runs a simulated player against ladders, moving platforms, tracks, zones and breakable props,
// and checks where the player ends up or what is left of the prop. The helpers of the fixture
// place props and players, then the tests feed input and play a fixed time before they measure.
// Ladder and track tests also read m_OnLadder, which is true while either of them has hold of the
// player. Loops destroy their player before the next round, so that each round starts with a fresh
// one.
struct OwnSettings : kv_PlayerSettings {
  void WhenCreated() override { Owner().tag = "Player"; }
};

class LevelPropsTest : public MovementTest {
 protected:
  LevelPropsTest() { RegisterContent(); }

  static SceneObject& Put(const char* prop, Vec3 at, float yaw = 0) {
    return Instantiate(*Resources::Load<Template>(std::string("Props/") + prop), at, Euler(0, yaw, 0));
  }
  void AddOwnPlayer(Vec3 at = {0, 0.9f, 0}) { AddPlayer(at).Owner().Add<OwnSettings>(); }
  // Adds a ladder, a platform that begins 0.2 m behind it, and a player.
  void AddClimber() {
    Put("Ladder", {0, 1.5f, 1.8f});
    // The block's top is at 2.9 + 0.1 = 3 m. A player's position is 0.9 m above the ground, so one
    // who stands up there is at y = 3.9, the height the tests expect.
    AddBlock({0, 2.9f, 5}, {6, 0.2f, 6});
    SceneObject& avatar = AddPlayer().Owner();
    // The pitch of this object decides whether the forward key climbs up or down, as
    // LookingDownClimbsDown shows.
    avatar.Add<kv_LadderPlayer>().m_maincamera = player->BobObject;
  }
  void Hold(Key key, float seconds) {
    Input::FeedKey(key, true);
    PlaySeconds(seconds);
    Input::FeedKey(key, false);
  }
};

}

// The climb is repeated at several frame rates, because the player must arrive on the platform and
// let go of the ladder however long a frame takes.
TEST_F(LevelPropsTest, ALadderLeadsToItsTop) {
  for (const int framesPerSecond : {30, 60, 144}) {
    rate = framesPerSecond;
    AddClimber();
    PlaySeconds(0.5f);
    Hold(Key::W, 1.2f);
    PlaySeconds(0.5f);
    EXPECT_NEAR(Place().y, 3.9f, 0.02f) << rate;
    EXPECT_TRUE(player->grounded) << rate;
    EXPECT_FALSE(player->m_OnLadder) << rate;
    DestroyNow(&player->Owner());
  }
}

TEST_F(LevelPropsTest, LaddersCanBeClimbedInOneGoByTouch) {
  AddClimber();
  PlaySeconds(0.5f);
  CrossPlatformInputManager::Touch().SetAxis("Vertical", 1);
  int climbs = 0;
  for (float time = 0; time < 1.2f; time += 0.02f) {
    const bool wasClimbing = player->m_OnLadder;
    PlayFrames(1);
    // Adds one only in a frame where the player takes hold of the ladder. A player who slipped off
    // near the top and caught it again would be counted twice.
    climbs += player->m_OnLadder && !wasClimbing;
  }
  EXPECT_EQ(climbs, 1);
  EXPECT_NEAR(Place().y, 3.9f, 0.02f);
}

TEST_F(LevelPropsTest, EveryLadderInTheLevelsLeadsUp) {
  int ladders = 0;
  for (const MatchMap& map : MatchMaps()) {
    SceneObject& scene = Create("Level");
    BuildLevel(scene, map.level);
    for (const kv_Ladder* ladder : scene.GetAllBelow<kv_Ladder>()) {
      const SceneObject& object = *ladder->Owner().Parent();
      const Bounds rungs = object.Get<MeshRenderer>()->WorldBounds();
      // The player starts 0.9 m in front of the rungs and 1 m above their lower end. With a centre
      // at y = 1.5 and a reach of 1.5, for example, that end is at 0 and the player starts at y =
      // 1.
      Vec3 foot = rungs.centre - object.Forward() * 0.9f;
      foot.y = rungs.centre.y - rungs.reach.y + 1;
      AddPlayer(foot).Owner().SetRotation(object.Rotation());
      player->Owner().Add<kv_LadderPlayer>().m_maincamera = player->BobObject;
      PlaySeconds(0.5f);
      Input::FeedKey(Key::W, true);
      // Gives the player time to reach the ladder. Without it, m_OnLadder could still be false and
      // the loop below would end at once.
      PlaySeconds(0.4f);
      // The limit of 150 frames ends the climb of a player who is stuck, so that the test fails
      // below and doesn't hang.
      for (int frame = 0; frame < 150 && player->m_OnLadder; ++frame) PlayFrames(1);
      Input::FeedKey(Key::W, false);
      PlaySeconds(1);
      // A standing player is 0.9 m above their feet, so 0.7 m lets the floor at the top be up to
      // 0.2 m lower than the ladder's end.
      EXPECT_GT(Place().y, rungs.centre.y + rungs.reach.y + 0.7f)
          << map.level << " " << foot.x << " " << foot.z;
      EXPECT_TRUE(player->grounded) << map.level;
      DestroyNow(&player->Owner());
      ++ladders;
    }
    DestroyNow(&scene);
  }
  // Without any ladders, the loops above would check nothing and the test would pass.
  EXPECT_GT(ladders, 0);
}

TEST_F(LevelPropsTest, LookingDownClimbsDown) {
  AddClimber();
  PlaySeconds(0.5f);
  Hold(Key::W, 0.3f);
  PlaySeconds(0.5f);
  const float middle = Place().y;
  // The climb began at about 0.9, so the player is at least a metre up but still below the top at
  // 3.
  EXPECT_GT(middle, 1.9f);
  PlaySeconds(0.5f);
  EXPECT_FLOAT_EQ(Place().y, middle);  // players don't slide down
  // The same key is held as before. Only the view has changed, so it alone must reverse the climb.
  player->BobObject->SetLocalEulerAngles({40, 0, 0});
  Hold(Key::W, 0.3f);
  PlaySeconds(0.5f);
  EXPECT_LT(Place().y, middle - 0.5f);
}

TEST_F(LevelPropsTest, JumpingLeavesTheLadder) {
  AddClimber();
  PlaySeconds(0.5f);
  Hold(Key::W, 0.4f);
  EXPECT_TRUE(player->m_OnLadder);
  player->Owner().SetEulerAngles({0, 120, 0});  // turned away from the ladder
  Tap(Key::Space);
  EXPECT_TRUE(player->m_OnLadder);
  // At 120 degrees the jump was refused, and at 80 it must work. The limit lies between these
  // headings, measured from the ladder's direction at 0.
  player->Owner().SetEulerAngles({0, 80, 0});
  Tap(Key::Space);
  EXPECT_FALSE(player->m_OnLadder);
  PlaySeconds(1);
  EXPECT_TRUE(player->grounded);
  // A heading of 80 degrees points almost exactly along x, so a large x shows that the jump went
  // where the player was looking.
  EXPECT_GT(Place().x, 1);
}

TEST_F(LevelPropsTest, APlatformCarriesAndTurnsThePlayer) {
  for (const int framesPerSecond : {30, 144}) {
    rate = framesPerSecond;
    SceneObject& platform = Put("Platform", {0, 0, 0});
    PlayFrames(2);  // moves it away from its starting point
    // The player stands 1 m from the platform's middle, so its turning must move them as well as
    // its travel.
    AddOwnPlayer(platform.Position() + Vec3{0, 1.2f, 1});
    PlaySeconds(0.5f);
    // Place and heading are kept relative to the platform. They stay nearly the same if it carries
    // and turns the player, wherever it goes.
    const Vec3 place = platform.ToLocal(Place());
    const float heading = DeltaAngle(platform.EulerAngles().y, player->Owner().EulerAngles().y);
    const Vec3 start = platform.Position();
    PlaySeconds(4);
    // Makes sure that the platform has really travelled, as the next two checks would also pass on
    // one that stands still.
    EXPECT_GT(Distance(platform.Position(), start), 1);
    EXPECT_LT(Distance(platform.ToLocal(Place()), place), 0.3f) << rate;
    EXPECT_NEAR(DeltaAngle(platform.EulerAngles().y, player->Owner().EulerAngles().y), heading, 1) << rate;
    DestroyNow(&player->Owner());
    DestroyNow(&platform);
  }
}

TEST_F(LevelPropsTest, ATrackCarriesThePlayerToItsEnd) {
  SceneObject& track = Create("Track");
  for (const float z : {3.0f, 13.0f}) track.AddChild("Point").SetPosition({0, 1, z});
  SceneObject& zone = Create("Zone");
  // The zone stays inactive until its path, trackRoot and PointDrag are set, so that its
  // components don't begin with half of their links.
  zone.SetActive(false);
  zone.SetPosition({0, 1, 3});
  zone.Add<BoxCollider>().trigger = true;
  auto& follower = zone.AddChild("Follower").Add<PathFollower>();
  follower.path = &track;
  auto& ride = zone.Add<JumpMovements>();
  ride.trackRoot = &follower;
  ride.PointDrag = &follower.Owner();
  // Speed is a share of the track per second. The points are 10 m apart, so 0.5 gives 5 m after
  // one second and the whole ride takes two.
  ride.speed = 0.5f;
  zone.SetActive(true);

  for (int time = 0; time < 2; ++time) {  // the second ride starts from the beginning, too
    AddOwnPlayer();
    PlaySeconds(0.5f);
    Hold(Key::W, 0.25f);
    EXPECT_TRUE(player->m_OnLadder);
    const float start = Place().z;
    PlaySeconds(1);
    EXPECT_NEAR(Place().z, start + 5, 1);
    // Together with the second before, this makes 2.5 seconds, which is longer than the ride. The
    // player must be free again by then and stay near the end.
    PlaySeconds(1.5f);
    EXPECT_FALSE(player->m_OnLadder);
    EXPECT_NEAR(Place().z, start + 10, 1);
    DestroyNow(&player->Owner());
  }
}

TEST_F(LevelPropsTest, AZonePullsThePlayerToItsMiddle) {
  SceneObject& zone = Create("Zone");
  zone.SetPosition({0, 0.9f, 2});
  auto& box = zone.Add<BoxCollider>();
  box.trigger = true;
  // The box reaches from z = -1 to 5, so the player at z = 0 is inside from the start and doesn't
  // have to walk in.
  box.size = {6, 2, 6};
  zone.Add<DragMovements>();
  AddOwnPlayer();
  PlaySeconds(2.1f);
  // The middle is at z = 2, so after 2.1 seconds the player is halfway there. The zone pulls
  // gently and doesn't place them at once.
  EXPECT_NEAR(Place().z, 1, 0.05f);
}

TEST_F(LevelPropsTest, BrokenPropsLeavePiecesForAWhile) {
  for (const char* name : {"BreakableCrate", "BreakablePane"}) {
    auto& prop = *Put(name, {0, 0, 5}).Get<DestructibleObject>();
    // Leaves exactly 1 health, so the next hit of 1 tests the border between damaged and broken.
    prop.GetDamage(prop.health - 1, Vec3{0});
    EXPECT_FALSE(prop.IsDead());
    prop.GetDamage(1, Vec3{0});
    prop.GetDamage(100, Vec3{0});  // a broken prop ignores further damage
    PlaySeconds(0.1f);
    EXPECT_EQ(FindAll<DestructibleObject>().size(), 0u) << name;
    EXPECT_NE(FindByName("Piece"), nullptr) << name;
    // The pieces must be there after 0.1 seconds and gone after 7.1.
    PlaySeconds(7);
    EXPECT_EQ(FindByName("Piece"), nullptr) << name;
  }
}

TEST_F(LevelPropsTest, ExplodingBarrelsSetOffTheirNeighbours) {
  auto& first = *Put("ExplodingBarrel", {0, 0, 5}).Get<DestructibleObject>();
  // This neighbour is 2 m from the first barrel and must explode, while the next one is 10 m away
  // and must survive. That leaves one prop and two blasts.
  Put("ExplodingBarrel", {2, 0, 5});
  Put("ExplodingBarrel", {0, 0, 15});  // too far away to explode, too
  first.GetDamage(first.health, Vec3{0}, "Bramble");
  PlaySeconds(0.5f);
  EXPECT_EQ(FindAll<DestructibleObject>().size(), 1u);
  const auto blasts = FindAll<kv_Blast>();
  EXPECT_EQ(blasts.size(), 2u);
  for (const kv_Blast* blast : blasts)
    EXPECT_EQ(blast->ownerName, "Bramble")
        << "kills by the second barrel must count for the player who shot the first";
}
