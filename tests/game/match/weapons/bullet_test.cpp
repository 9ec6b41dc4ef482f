/*
 * Checks the flight of bullets, what they hit and mark, and the sounds of their impacts. A test
 * fills in shot, places walls or dummies and calls Shoot, which creates a bullet, hands it the
 * settings and lets it fly. After some frames, the result is read from the holes in their pool or
 * from the damage that a dummy has noted. Walls are placed by their front, so the position of a
 * hole shows directly which side of which wall was hit.
 */
#include "game/match/weapons/bullet.h"

#include "engine/physics/surface_collider.h"
#include "engine/picture/mesh.h"
#include "engine/pools/pool.h"
#include "engine/scene/frame.h"
#include "engine/sound/sound.h"
#include "game/match/arena/guns_fire.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/destructible_object.h"
#include "game/match/weapons/pooled.h"
#include "tests/game/account/store_test.h"
#include "tests/support/blocks.h"

namespace {

constexpr float kEyes = 1.6f;

// Records the damage that it receives.
class Dummy : public DestructibleObject {
 public:
  std::vector<float> harm;

 private:
  // One entry is added for each hit, so the length of the list also shows whether a bullet hit
  // twice.
  void OnDamage(float damage, Vec3) override { harm.push_back(damage); }
};

class BulletTest : public StoreTest {
 protected:
  // The pools are created first, because Holes relies on finding one of them.
  BulletTest() {
    for (const char* pool : {"BulletHoles", "BulletOnHitParticles"}) Pools::Create(pool);
    hole = Template::Register("test/hole", [](SceneObject&) {});
    bullet = Template::Register("test/bullet", [this](SceneObject& root) {
      auto& made = root.Add<kv_Bullet>();
      made.layerMask = kCastLayers;
      // Read when a bullet is created, not here, so a test can still set isKnife before it shoots.
      made.isKnifeBullet = isKnife;
      made.wood = made.concrete = made.metal = made.glass = made.generic = {hole};
    });
    shot.m_range = 55;
    shot.m_effectiveRange = 55;
    // With equal limits, the damage is 10 at any distance, unless a test changes them.
    shot.m_damage = shot.m_minDamage = 10;
    shot.m_speed = 1500;
    shot.m_MaxPenetration = 1;
  }

  // The settings must be handed over before Fly, which can already hit something. A bullet may be
  // gone soon afterwards, so tests that ask for it later keep a Ref.
  kv_Bullet& Shoot(Vec3 from = {0, kEyes, 0}) {
    auto& made = *Instantiate(*bullet, from, kNoTurn).Get<kv_Bullet>();
    made.SetUp(shot);
    made.Fly();
    return made;
  }
  static BoxCollider& AddWall(float distance, const std::string& tag, float thickness = 0.2f) {
    // Moves the centre back by half the thickness: a wall at 5 m that is 0.2 m thick has its sides
    // at 5 and 5.2.
    BoxCollider& wall = AddBlock({0, kEyes, distance + thickness / 2}, {4, 4, thickness});
    wall.Owner().tag = tag;
    return wall;
  }
  static Dummy& AddDummy(float distance) {
    return AddWall(distance, "DestructibleObject", 0.4f).Owner().Add<Dummy>();
  }
  // Returns the distances of all visible bullet holes, sorted.
  static std::vector<float> Holes() {
    std::vector<float> found;
    for (const SceneObject* one : Pools::Find("BulletHoles")->Group().Children()) {
      // Holes that have disappeared stay in the pool as inactive objects and must not be counted.
      // Rounding to 10 cm removes the small gap between a hole and its wall.
      if (one->ActiveSelf()) found.push_back(std::round(one->Position().z * 10) / 10);
    }
    std::sort(found.begin(), found.end());
    return found;
  }
  void PlayAt(int framesPerSecond, float seconds) {
    for (int i = 0; i < RoundToInt(seconds * static_cast<float>(framesPerSecond)); ++i)
      Frame::Run(1 / static_cast<float>(framesPerSecond));
  }

  std::shared_ptr<Template> bullet, hole;
  kv_BulletInitSettings shot;
  bool isKnife = false;
};

TEST_F(BulletTest, DamageDecreasesBetweenTheRanges) {
  struct Case {
    float distance, effective, range, harm;
  };
  // The damage is full up to the effective range and lowest from the full range on, with a
  // straight line between them. At 60 m, half of the way from 20 to 100 is done, which gives 40 -
  // 30 / 2 = 25. If both ranges are 50, it drops at once behind 50 m, without a division by their
  // difference.
  for (const Case& one :
       {Case{0, 20, 100, 40}, Case{20, 20, 100, 40}, Case{60, 20, 100, 25}, Case{100, 20, 100, 10},
        Case{300, 20, 100, 10}, Case{50, 50, 50, 40}, Case{50.1f, 50, 50, 10}})
    EXPECT_FLOAT_EQ(DamageAt(one.distance, 40, 10, one.effective, one.range), one.harm) << one.distance;

  shot.m_damage = 40;
  shot.m_minDamage = 10;
  shot.m_effectiveRange = 20;
  shot.m_range = 100;
  Dummy& dummy = AddDummy(60);
  Shoot();
  Play(0.2f);
  EXPECT_THAT(dummy.harm, testing::ElementsAre(testing::FloatNear(25, 0.01f)));
}

TEST_F(BulletTest, ATurretFiresOneBulletAtItsTarget) {
  Dummy& dummy = AddDummy(30);
  SceneObject& turret = Create("Turret");
  // The turret stands aside and above, so it has to aim in order to hit.
  turret.SetPosition({12, 3, 0});
  auto& trial = turret.Add<GunsFire>();
  trial.target = &dummy.Owner();
  trial.bullet = bullet;
  Play(2);
  // A single entry after two seconds shows that it fired only once.
  EXPECT_THAT(dummy.harm, testing::ElementsAre(990));
}

// Glass doesn't slow bullets, so the panes show how far a bullet flies and what it marks.
TEST_F(BulletTest, FliesItsRangeAndMarksPanesOnBothSides) {
  // The range is 55 m, so both sides of the pane at 54 are marked, but not the pane at 56. At 1500
  // m/s and 30 frames per second, a bullet covers 50 m in one frame and has to find several panes
  // in it.
  for (const float distance : {5, 20, 21, 40, 54, 56}) AddWall(distance, "Glass");
  for (const float speed : {200.0f, 1500.0f}) {
    for (const int rate : {30, 60, 144, 240}) {
      shot.m_speed = speed;
      Shoot();
      PlayAt(rate, 0.5f);
      EXPECT_THAT(Holes(), testing::ElementsAre(5, 5.2f, 20, 20.2f, 21, 21.2f, 40, 40.2f, 54, 54.2f))
          << speed << " m/s at " << rate;
      PlayAt(30, 6);  // until the holes have disappeared
      ASSERT_TRUE(Holes().empty());
    }
  }
}

TEST_F(BulletTest, NoBulletHoleOverlapsAnEdge) {
  AddWall(5, "Concrete");
  shot.m_MaxPenetration = 0;
  // The wall ends 2 m to each side. At 1.98 the edge is only 2 cm away, so there must be no hole,
  // while 10 cm are enough. Without penetration, there is no second hole at the back.
  for (const float aside : {1.98f, -1.98f, 1.9f}) {
    Shoot({aside, kEyes, 0});
    Play(0.1f);
    EXPECT_EQ(Holes().size(), aside == 1.9f ? 1u : 0u) << aside;
  }
}

// A running target is hit where the player saw it.
TEST_F(BulletTest, HitsInTheFrameOfTheShot) {
  PlayFrame();
  const Dummy& dummy = AddDummy(28);
  Shoot();
  // No frame has been played since the shot, so the hit must come from Fly itself.
  EXPECT_EQ(dummy.harm.size(), 1u);
}

TEST_F(BulletTest, HitsPlayersWhoRunTowardsIt) {
  shot.m_speed = 200;
  for (int run = 0; run < 40; ++run) {
    // The starting distances differ by 10 cm, so that bullet and runner meet at many different
    // points within a frame. If each only looked at its own end position, they could pass through
    // each other in some of these runs.
    Dummy& runner = AddDummy(20 + static_cast<float>(run) * 0.1f);
    Shoot();
    for (int frame = 0; frame < 12; ++frame) {
      runner.Owner().Move(-kForward * (12 * Frame::kPhysicsStep));
      PlayFrame();
    }
    EXPECT_EQ(runner.harm.size(), 1u) << run;
    DestroyNow(&runner.Owner());
  }
}

TEST_F(BulletTest, SurfacesUseUpItsPenetration) {
  struct Case {
    std::vector<std::string> walls;  // the first one is 1 m away, and each other one 1 m further
    float budget;
    std::vector<float> holes;
  };
  // The holes fit a cost of 0 for glass, 1 for wood and unknown tags, 2 for concrete and 3 for
  // metal. A bullet that has used up its budget marks the front but not the back: with 3, wood
  // leaves 2, and concrete takes the rest, so the last wall stays clean. Parts of guns and the
  // ground get no hole, and the local player doesn't stop a bullet even with a budget of 0.
  const std::vector<Case> cases{{{"Wood", "Wood"}, 1, {1}},
                                {{"Glass", "Glass", "Wood", "Wood"}, 1, {1, 1.2f, 2, 2.2f, 3}},
                                {{"Concrete", "Wood"}, 2, {1}},
                                {{"Wood", "Concrete", "Wood"}, 3, {1, 1.2f, 2}},
                                {{"Metal", "Wood"}, 3, {1}},
                                {{"", "Sofa", "Wood"}, 2, {1, 1.2f, 2}},
                                {{"GunPart", "Wood"}, 1, {2}},
                                {{"GunPart", "Wood"}, 0, {}},
                                {{"LocalPlayer", "Wood"}, 0, {2}},
                                // An ordinary wall, because only its tag says that it can be destroyed.
                                {{"DestructibleObject", "Wood"}, 1, {1}},
                                {{"Ground", "Wood"}, 1, {}}};
  for (const Case& one : cases) {
    std::vector<SceneObject*> walls;
    for (std::size_t i = 0; i < one.walls.size(); ++i)
      walls.push_back(&AddWall(static_cast<float>(i + 1), one.walls[i]).Owner());
    shot.m_MaxPenetration = one.budget;
    Shoot();
    Play(0.2f);
    EXPECT_EQ(Holes(), one.holes) << one.walls[0] << " with " << one.budget;
    for (SceneObject* wall : walls) DestroyNow(wall);
    // Waits until the holes have disappeared, or they would be counted in the next case.
    Play(6);
  }
}

TEST_F(BulletTest, DisplayedShotsStopAtTheFirstWallWithoutDamage) {
  shot = {};
  shot.m_speed = 200;
  shot.isNetwork = true;
  Dummy& dummy = AddDummy(100);
  AddWall(101, "Wood");
  const Ref<kv_Bullet> tracer = &Shoot();
  // The wall of the dummy is 100 m away, which takes 0.5 s at 200 m/s. The tracer must still fly
  // after 0.4 s and be gone after 0.6 s.
  Play(0.4f);
  EXPECT_TRUE(tracer);
  Play(0.2f);
  EXPECT_FALSE(tracer);
  EXPECT_EQ(dummy.health, 100);
  EXPECT_THAT(Holes(), testing::IsEmpty());

  // Flies high above the walls, so nothing stops it. It must still vanish by itself between 1.4
  // and 1.6 s.
  const Ref<kv_Bullet> upwards = &Shoot({0, 50, 0});
  Play(1.4f);
  EXPECT_TRUE(upwards);
  Play(0.2f);
  EXPECT_FALSE(upwards);
}

TEST_F(BulletTest, AMeleeAttackIsntStoppedByAWallBesideThePlayer) {
  isKnife = true;
  shot.m_range = 3;
  // The side of this wall is 0.3 m from the line of the attack and runs along it past the dummy.
  AddBlock({0.4f, kEyes, 0}, {0.2f, 4, 8}).Owner().tag = "Concrete";
  Dummy& dummy = AddDummy(2);
  Shoot();
  Play(0.1f);
  EXPECT_EQ(dummy.harm.size(), 1u);
}

TEST_F(BulletTest, AMeleeAttackIsntStoppedByTheEmptyCornerOfAPropsBox) {
  isKnife = true;
  shot.m_range = 3;
  SceneObject& pole = Create("Pole");
  pole.SetActive(false);
  pole.tag = "Concrete";
  pole.SetPosition({1, kEyes, 1.6f});
  pole.SetLocalScale({0.2f, 4, 0.2f});
  auto& box = pole.Add<SurfaceCollider>();
  box.surface = std::make_shared<Surface>(Mesh::UnitBox()->Vertices(), Mesh::UnitBox()->Triangles());
  // The box is scaled with the pole, so it reaches from x = 0.1 to 1.1 and lies in front of the
  // dummy, while the pole itself begins at 0.9. A wide attack touches the box but not the surface,
  // and only the surface may stop it.
  box.centre = {-2, 0, -1};
  box.size = {5, 1, 5};
  pole.SetActive(true);
  Dummy& dummy = AddDummy(2);
  Shoot();
  Play(0.1f);
  EXPECT_EQ(dummy.harm.size(), 1u);
}

TEST_F(BulletTest, OwnShotsAreCountedOutsideTournaments) {
  const auto profile = std::make_shared<PlayerSettingsData>();
  const auto rifle = std::make_shared<WeaponState>(), pistols = std::make_shared<WeaponState>();
  rifle->GunID = 1;
  profile->Weapons = {rifle, pistols};
  shot.m_weapinID = 1;
  Shoot();  // there is no profile yet in which it could be counted
  Store().SetPlayerSettings(profile);
  Shoot();
  Shoot();
  profile->Tournament.currentTournament = "cup";
  Shoot();
  profile->Tournament.currentTournament.clear();
  shot.m_weapinID = 0;  // the shots of other players don't say which weapon they come from
  shot.isNetwork = true;
  Shoot();
  // Of the five shots, only the two between setting the profile and the tournament count.
  EXPECT_EQ(rifle->ShotsNumber, 2);
  EXPECT_EQ(pistols->ShotsNumber, 0);
}

TEST_F(BulletTest, PelletsThatHitTogetherMakeOneSound) {
  Create("Match").Add<kv_GameManager>().BulletSounds =
      Template::Register("test/impact", [](SceneObject& root) { root.Add<AudioSource>(); });
  const auto clip = std::make_shared<AudioClip>(0.3f, 1000);
  // The leading colons are needed, because the fixture has its own PlayAt, which would hide the
  // function that plays a sound.
  for (const float distance : {5.0f, 5.5f, 6.0f, 20.0f}) ::PlayAt(clip, {0, 1, distance});
  EXPECT_EQ(Sound::Voices().size(), 2u) << "the first three hits are close together and must share a sound";
  Play(0.1f);
  ::PlayAt(clip, {0, 1, 5});
  // The clip is longer than the 0.1 s played, so the two earlier sounds are still heard and the
  // new one is the third.
  EXPECT_EQ(Sound::Voices().size(), 3u) << "the next shot must have its own sound";
}

}
