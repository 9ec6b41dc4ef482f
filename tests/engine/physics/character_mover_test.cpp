/*
 * Steers a character over floors, ramps, steps and obstacles, and checks where it ends up and
 * whether it keeps to the ground. Runner::EachFrame turns a direction, a speed and a growing fall
 * into one CharacterMover::Move per frame, and keeps the ground result for the next frame.
 * MoverTest::Run advances the clock, runs a frame and calls a check, so a rule can be held in each
 * frame and not just at the end. Tests on MoverCourse repeat this at several frame rates.
 */
#include "engine/physics/character_mover.h"

#include "engine/physics/physics.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "tests/support/blocks.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"

namespace {

// Height of an avatar's pivot above the ground; its capsule reaches 0.9 m below the pivot.
constexpr float kPivot = 0.95f;

// Moves like a player, who is pressed down in every frame.
class Runner : public Component {
 public:
  CharacterMover* mover = nullptr;
  Vec3 direction{0, 0, 1};
  float speed = 10;
  bool grounded = false, wasGrounded = false;
  int framesInTheAir = 0;  // counted after it has first touched the ground
  // The highest speed that the mover reported while on the ground. It isn't reset between runs of
  // the same runner.
  float fastest = 0;

  void EachFrame() override {
    if (Time::FrameTime() > 0) {
      // On the ground the fall starts anew at three quarters of the speed. At 10 m/s that is 7.5
      // m/s down, enough to follow a slope of up to about 36 degrees. In the air it keeps growing
      // by 20 m/s each second. A frame without time leaves it as it is.
      fall_ = grounded ? -0.75f * speed : fall_;
      fall_ -= 20 * Time::FrameTime();
    }
    // Also called during a pause, then with no motion at all.
    grounded = mover->Move((direction * speed + Vec3{0, fall_, 0}) * Time::FrameTime());
    wasGrounded |= grounded;
    // Comes after wasGrounded is updated, so the short fall from the starting height to the first
    // touch isn't counted.
    framesInTheAir += wasGrounded && !grounded;
    if (grounded) fastest = std::max(fastest, Length(mover->Velocity()));
  }

 private:
  float fall_ = 0;
};

class MoverTest : public WorldTest {
 protected:
  Runner& AddRunner(Vec3 at) {
    SceneObject& object = Create("Player");
    object.layer = Physics::Layer("Movers");
    object.SetPosition(at);
    auto& runner = object.Add<Runner>();
    // EachFrame uses the pointer without a check, so it has to be set before a frame runs.
    runner.mover = &object.Add<CharacterMover>();
    return runner;
  }

  // Calls check() after each frame.
  template <class Check>
  void Run(float seconds, int framesASecond, Check&& check) {
    // A fraction of a frame counts as a whole one: 2 s / 0.7 at 144 frames a second is 411.4, so
    // 412 frames run. The clock and the frame get the same length.
    for (int i = 0; i < seconds * static_cast<float>(framesASecond); ++i) {
      clock.Advance(1.0 / framesASecond);
      Frame::Run(1.0f / static_cast<float>(framesASecond));
      check();
    }
  }
  void Run(float seconds, int framesASecond) {
    Run(seconds, framesASecond, [] {});
  }
};

class MoverCourse : public MoverTest, public testing::WithParamInterface<int> {};

// A course along z: a floor made of tiles, a ramp up and down, six steps up to a platform, and six down
// again.
void BuildCourse() {
  // Tiles of 1 m from z = -1 to 40 with their tops at 0; the seams between them must not stop or
  // lift the runner.
  for (int i = -1; i < 40; ++i) AddBlock({0, -0.5f, static_cast<float>(i) + 0.5f}, {8, 1, 1});
  const float slope = 30, length = 4, rise = length * std::sin(glm::radians(slope));
  const float reach = length * std::cos(glm::radians(slope));
  // At 30 degrees the 4 m long ramp rises 2 m over 3.46 m. Its block is 0.2 thick and lowered by
  // half of that, so that the upper side runs from about 0 to 2.
  AddBlock({0, rise / 2 - 0.1f, 5 + reach / 2}, {8, 0.2f, length}, {-slope, 0, 0});
  AddBlock({0, rise / 2 - 0.1f, 5 + reach * 1.5f}, {8, 0.2f, length}, {slope, 0, 0});
  for (int i = 0; i < 6; ++i) {
    // The six blocks stand inside each other around z = 23. Each is 0.25 higher and 0.6 shorter
    // than the one before, which leaves treads of 0.3 m at both ends. The lowest spans z = 15 to
    // 31.
    const float step = static_cast<float>(i), height = 0.25f * (step + 1);
    AddBlock({0, height / 2, 23}, {8, height, 16 - 0.6f * step});
  }
}

TEST_P(MoverCourse, StaysOnTheGroundAndNeverExceedsItsSpeed) {
  BuildCourse();
  Runner& runner = AddRunner({0, kPivot, 1});
  // Rounding makes some of these directions slightly longer than 1.
  for (const float yaw : {0.0f, 3.0f, -4.5f}) {
    runner.Owner().SetPosition({0, kPivot, 1});
    // The runner is used again and starts 0.05 m above the ground, so its first touch has to be
    // awaited anew.
    runner.wasGrounded = false;
    runner.direction = Euler(0, yaw, 0) * kForward;
    float highest = 0;
    Run(3.4f, GetParam(), [&] { highest = std::max(highest, runner.Owner().Position().y); });
    EXPECT_EQ(runner.framesInTheAir, 0) << "at " << yaw;
    EXPECT_LE(runner.fastest, 10) << "at " << yaw;
    EXPECT_GT(runner.fastest, 9.99f);
    EXPECT_NEAR(highest, 2.0f + 0.9f, 0.1f);  // the top of the ramp
    // 3.4 s at 10 m/s are 34 m. This ends beyond the last step at z = 31, so the height below is
    // that of the floor.
    EXPECT_NEAR(runner.Owner().Position().z, 1 + 34 * std::cos(glm::radians(yaw)), 0.7f);
    EXPECT_NEAR(runner.Owner().Position().y, 0.9f, 0.01f);
  }
}

TEST_P(MoverCourse, IsStoppedByWallsAndHitBoxesAndSlidesAlong) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  AddBlock({0, 1, 5}, {20, 4, 0.1f});
  Runner& runner = AddRunner({0, kPivot, 0});
  runner.direction = Euler(0, 45, 0) * kForward;
  // The near side of the wall is at 4.95 and the capsule's radius is 0.4, which leaves 4.55. Along
  // the wall the runner keeps its full share of the speed, 10 * sin(45) = 7.07 m in a second.
  Run(1, GetParam(), [&] { ASSERT_LT(runner.Owner().Position().z, 4.551f); });
  EXPECT_NEAR(runner.Owner().Position().x, 7.07f, 0.3f);

  SceneObject& enemy = Create("Enemy");
  enemy.SetPosition({-10, 0.95f, 0});
  BuildTestFigure(enemy);
  runner.Owner().SetPosition({-10, kPivot, -3});
  runner.direction = kForward;
  // Without the hit boxes the runner would reach z = 7.
  Run(1, GetParam(), [&] { ASSERT_LT(runner.Owner().Position().z, -0.45f); });
}

TEST_P(MoverCourse, LeavesALedgeAndLands) {
  AddBlock({0, -0.5f, 0}, {4, 1, 10});
  AddBlock({0, -3.5f, 20}, {4, 1, 40});
  Runner& runner = AddRunner({0, kPivot, 0});
  Run(2, GetParam());
  // Shows that the runner did fall from the ledge, as the last height alone would not.
  EXPECT_GT(runner.framesInTheAir, 0);
  EXPECT_TRUE(runner.grounded);
  EXPECT_NEAR(runner.Owner().Position().y, -3 + 0.9f, 0.01f);
}

// At 20 frames a second the runner goes 0.5 m per frame, more than its radius or the depth of a
// tread; at 144 it goes 0.07 m.
INSTANTIATE_TEST_SUITE_P(FramesASecond, MoverCourse, testing::Values(20, 60, 144));

TEST_F(MoverTest, ClimbsStepsButNeitherLedgesNorSteepGround) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  struct Case {
    Vec3 at, size, turn;
    float height;  // height of the pivot at the end
  };
  // A step of 0.28 m is climbed, while one of 0.34 m and a slope of 55 degrees leave the runner at
  // floor level.
  const Case cases[] = {
      {{0, 0.14f, 4}, {2, 0.28f, 4}, {0, 0, 0}, 0.28f + 0.9f},
      {{10, 0.17f, 4}, {2, 0.34f, 4}, {0, 0, 0}, 0.9f},
      {{20, 0, 5}, {4, 4, 4}, {-55, 0, 0}, 0.9f},
  };
  for (const Case& one : cases) {
    AddBlock(one.at, one.size, one.turn);
    // Both speeds cover 2 m in their time. The slow one moves 5 mm a frame, so a step has to be
    // climbed in tiny moves as well.
    for (const float speed : {0.7f, 10.0f}) {
      Runner& runner = AddRunner({one.at.x, kPivot, 1.2f});
      runner.speed = speed;
      Run(2.0f / speed, 144);
      EXPECT_NEAR(runner.Owner().Position().y, one.height, 0.01f) << one.at.x << " at " << speed;
      EXPECT_TRUE(runner.grounded);
      // Removed at once, so it doesn't stand in the way of the next runner, which starts at the
      // same place.
      DestroyNow(&runner.Owner());
    }
  }
}

TEST_F(MoverTest, CrouchesAndStandsUpWithoutLeavingTheGround) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  Runner& runner = AddRunner({0, kPivot, 0});
  runner.speed = 2;
  Run(0.2f, 60);
  for (int i = 0; i < 3; ++i) {
    runner.mover->height = 1.4f;
    // The crouching capsule ends 0.3 + 0.7 = 1 m below the pivot, the standing one 0.9 m. So the
    // pivot has to rise by 0.1 and come down again.
    runner.mover->centre = {0, -0.3f, 0};
    Run(0.1f, 60);
    EXPECT_NEAR(runner.Owner().Position().y, 1, 0.01f);
    runner.mover->height = 1.8f;
    runner.mover->centre = Vec3{0};
    // Standing up leaves a gap of 0.1 m below the feet. At this speed the runner presses down by
    // just 0.03 m in a frame, yet no frame may count as in the air.
    Run(0.1f, 60);
    EXPECT_NEAR(runner.Owner().Position().y, 0.9f, 0.01f);
  }
  EXPECT_EQ(runner.framesInTheAir, 0);
}

TEST_F(MoverTest, WalksOutFromUnderARoofThatIsTooLowToStand) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  AddBlock({0, 2, 0}, {6, 1, 6});  // 1.5 m above the ground
  Runner& runner = AddRunner({0, 1, 0});
  runner.speed = 0;
  runner.mover->height = 1.4f;
  runner.mover->centre = {0, -0.3f, 0};
  Run(0.1f, 60);
  // The head now reaches 1.8 m, 0.3 m into the roof. The mover must neither be held there nor be
  // pushed into the ground.
  runner.mover->height = 1.8f;
  runner.mover->centre = Vec3{0};
  runner.speed = 2;
  Run(3, 60);
  EXPECT_GT(runner.Owner().Position().z, 5);
  EXPECT_NEAR(runner.Owner().Position().y, 0.9f, 0.01f);
  runner.direction = -kForward;
  Run(3, 60);
  // The round top's centre is 1.4 m high and the roof's lower edge 1.5 m, so they meet at
  // sqrt(0.4² - 0.1²) = 0.39 from the edge at z = 3.
  EXPECT_NEAR(runner.Owner().Position().z, 3.39f, 0.01f)
      << "the figure must not fit below the roof while standing";
}

// A slope and a wall, exactly as far apart as the figure is wide.
TEST_F(MoverTest, ATrappedCharacterStandsAndCanJumpOut) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  AddBlock({0.8f, 2.5f, 0}, {0.8f, 5, 20});
  AddBlock({-1.6f, 1.3f, 0}, {2.4f, 0.5f, 6}, {30, 0, 0});
  Runner& runner = AddRunner({0, 3.5f, 0});
  runner.speed = 0;
  Run(1, 60);
  const float height = runner.Owner().Position().y;
  EXPECT_GT(height, 1.2f) << "this test needs a narrower gap: the figure has fallen through";
  EXPECT_TRUE(runner.grounded);
  // Moves straight up without a frame in between. Touching both sides of the gap must not hold the
  // character back.
  runner.mover->Move({0, 1, 0});
  EXPECT_NEAR(runner.Owner().Position().y, height + 1, 0.01f);
}

// Three crates, one of them on top of the others. Sliding along them leads back and forth.
TEST_F(MoverTest, StopsInACorner) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  AddBlock({-0.6f, 0.5f, 0.94f}, {1, 1, 1}, {0, 12, 0});
  AddBlock({0.6f, 0.5f, 1.14f}, {1, 1, 1}, {0, -8, 0});
  AddBlock({0, 1.5f, 1.04f}, {1, 1, 1}, {0, 30, 0});
  Runner& runner = AddRunner({0, kPivot, 0});
  runner.direction = Euler(0, 15, 0) * kForward;
  Run(1, 60);
  // Taken after a second of pushing into the corner. From here on, the runner must not swing
  // between the crates, although it still pushes.
  const Vec3 place = runner.Owner().Position();
  Run(0.5f, 60, [&] { ASSERT_LT(Distance(runner.Owner().Position(), place), 0.002f); });
}

TEST_F(MoverTest, ReturnsItsLastResultsDuringAPause) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  Runner& runner = AddRunner({0, kPivot, 0});
  Run(0.2f, 60);
  const Vec3 place = runner.Owner().Position(), speed = runner.mover->Velocity();
  // Frames now last no time, but the runner still calls Move. The mover has to return its last
  // ground result and speed instead of a standstill.
  Time::SetScale(0);
  Run(0.2f, 60);
  EXPECT_TRUE(runner.grounded);
  EXPECT_EQ(runner.mover->Velocity(), speed);
  EXPECT_EQ(runner.Owner().Position(), place);
  Time::SetScale(1);
  // The runner asks for real motion again, 2 m in this time, and a disabled mover must not carry
  // it out.
  runner.mover->SetEnabled(false);
  Run(0.2f, 60);
  EXPECT_EQ(runner.Owner().Position(), place);
}

TEST_F(MoverTest, IsntStoppedByItsOwnOrIgnoredHitBoxes) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  Runner& runner = AddRunner({0, kPivot, 0});
  BuildTestFigure(runner.Owner());
  SceneObject& mate = Create("Mate");
  // Stands in the way, so running the full 10 m in a second means passing through its bones.
  mate.SetPosition({0, 0.95f, 4});
  for (SceneObject* bone : BuildTestFigure(mate).bones)
    Physics::Ignore(*runner.mover, *bone->Get<Collider>());
  Run(1, 60);
  EXPECT_NEAR(runner.Owner().Position().z, 10, 0.01f);
}

// Two or three players spawn at almost the same point. Each of them can get away in every direction.
TEST_F(MoverTest, CharactersThatSpawnInsideEachOtherSeparate) {
  AddBlock({0, -0.5f, 0}, {100, 1, 100});
  for (const int count : {2, 3}) {
    for (const float apart : {0.0f, 0.001f, 0.03f, 0.08f, 0.14f, 0.3f}) {
      for (const float turn : {0.0f, 30.0f, 90.0f, 180.0f}) {
        std::vector<Ref<Runner>> runners;
        for (int i = 0; i < count; ++i) {
          const auto number = static_cast<float>(i);
          Runner& runner = AddRunner({apart * number, kPivot, 0});
          runner.Owner().SetEulerAngles({0, turn * number, 0});
          // The runners head off at 0, 100 and 200 degrees, so they have no common way out.
          runner.direction = Euler(0, 100 * number, 0) * kForward;
          BuildTestFigure(runner.Owner());
          runners.emplace_back(&runner);
        }
        // A free runner covers 5 m in this time. Asking for more than 2 m leaves some time for
        // getting apart.
        Run(0.5f, 60);
        for (const auto& runner : runners) {
          EXPECT_GT(Length(runner->Owner().Position()), 2)
              << count << " figures, " << apart << " m apart, turned by " << turn;
          DestroyNow(&runner->Owner());
        }
      }
    }
  }
}

TEST_F(MoverTest, LeavesAnOverlappingWallOnTheNearSide) {
  AddBlock({0, -0.5f, 0}, {60, 1, 60});
  AddBlock({0, 1, 1}, {20, 4, 0.1f});
  Runner& runner = AddRunner({0, kPivot, 0.8f});  // 0.15 m inside the near side of the wall
  runner.speed = 0;
  Run(0.1f, 60);
  // The capsule reaches through the whole wall, but its centre is on the near side. It has to go
  // back to 0.95 - 0.4 = 0.55, not on to the far side at 1.45.
  EXPECT_NEAR(runner.Owner().Position().z, 0.55f, 0.01f);
}

}
