// How figures walk, aim and strike.
#include "content/content.h"
#include "content/match/avatars.h"
#include "content/models/model_book.h"
#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/match/player/ik_control.h"
#include "game/match/player/player_animator.h"
#include "game/match/weapons/gun_hands.h"
#include "game/widgets/scene_tools.h"
#include "tests/support/world_test.h"

namespace {

// Drives an avatar's animated figure through the fields of its kv_PlayerAnimator and the
// parameters of its animator, then checks what the figure does. A test sets velocity, crouch, aim
// or a trigger, plays some frames, and reads back the state of an animator layer or the world
// positions of feet, hands and gun. The fixture hangs a player's figure below the driver's object.
// ShowMonster swaps that figure for another, so references to its parts must be fetched
// afterwards, while avatar, driver and target stay the same.
class FigureMovesTest : public WorldTest {
 protected:
  FigureMovesTest() {
    RegisterContent();
    avatar = &Create("Ann");
    driver = &AddAvatarBody(*avatar).animator;
    figure = &Instantiate(*Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network"),
                          &driver->Owner());
    // The target is a child of the avatar, so it turns and moves with it; LookUp only has to set
    // the local position.
    driver->mTarget = &avatar->AddChild("Target");
    LookUp(0);
  }
  // The target stays 8 m from a point 0.7 m above the avatar's origin, so only the angle changes.
  // For 0 degrees it is placed at (0, 0.7, 8).
  void LookUp(float degrees) {
    constexpr float kEyes = 0.7f, kDistance = 8;
    driver->mTarget->SetLocalPosition(Vec3(0, kEyes, 0) + Euler(-degrees, 0, 0) * kForward * kDistance);
  }
  // Plays until it has come out of the ground.
  void ShowMonster(const std::string& name) {
    // The old figure goes before the new one is instantiated, so the driver's object doesn't hold
    // two figures at once.
    DestroyNow(figure.Get());
    const std::string path = "Prefabs/Character/" + name + "/p_" + name + "_Network";
    figure = &Instantiate(*Resources::Load<Template>(path), &driver->Owner());
    driver->Anim()->SetInt("SpawnType", 0);
    Play(5);
  }
  // How much higher a foot is on its way forward than on its way back, in metres.
  float LiftOf(const char* foot) const {
    const SceneObject& moved = *TransformDeepChildExtension::FindDeepChild(figure.Get(), foot);
    // Index 1 collects steps towards positive z, index 0 all others. Forward is the world's z
    // here, so the avatar must not be turned while this measures.
    float heights[2] = {}, ways[2] = {};
    Vec3 before = moved.Position();
    for (int frame = 0; frame < 300; ++frame) {
      PlayFrame();
      // The exchange hands out the old position and stores the new one, so from here on `before`
      // is the place that the foot has just reached.
      const Vec3 step = moved.Position() - std::exchange(before, moved.Position());
      // Each height is weighted with the way covered, so a foot at rest counts for nothing. Steps
      // of 0.1 m at a height of 0.2 m and of 0.3 m at 0.1 m give (0.02 + 0.03) / 0.4 = 0.125 m.
      heights[step.z > 0] += before.y * std::abs(step.z);
      ways[step.z > 0] += std::abs(step.z);
    }
    // If the foot doesn't move at all in one of the directions, 0 / 0 yields NaN, and EXPECT_GT
    // fails with that too.
    return heights[1] / ways[1] - heights[0] / ways[0];
  }
  // Returns the height of the lowest visible point of both feet. Raises `farthest` to the largest distance by
  // which they stick out of their hit boxes.
  float LowestOfFeet(float& farthest) const {
    // This value comes back if no vertex belongs to a foot with a box. The caller's upper limit
    // for the soles then fails, so a figure without such feet can't pass unnoticed.
    float lowest = 10;
    for (const SkinnedRenderer* piece : figure->GetAllBelow<SkinnedRenderer>()) {
      const auto& mesh = piece->SharedMesh();
      for (int i = 0; mesh && i < mesh->VertexCount(); ++i) {
        const SceneObject& bone = piece->BoneOf(mesh->VertexBones()[i]);
        const BoxCollider* const box = bone.name.ends_with("Foot") ? bone.Get<BoxCollider>() : nullptr;
        if (!box) continue;
        // Vertices are stored in the space of the one bone that they follow, which is also the
        // space of the box, so the two can be compared without any conversion.
        const Vec3 place = mesh->Vertices()[i], centre = box->centre, size = box->size;
        // Negative on an axis where the vertex lies within the box. With a centre of 0 and a size
        // of 0.2, a vertex at 0.13 gives 0.13 - 0.1 = 0.03.
        const Vec3 beyond = glm::abs(place - centre) - size / 2.0f;
        farthest = std::max({farthest, beyond.x, beyond.y, beyond.z});
        lowest = std::min(lowest, bone.ToWorld(place).y);
      }
    }
    return lowest;
  }
  // Layer 0 holds the states for standing, stepping and jumping; layer 1 those for holding,
  // aiming, firing and striking. They are read separately, as both play at the same time.
  AnimatorState Legs() const { return driver->Anim()->State(0); }
  AnimatorState Arms() const { return driver->Anim()->State(1); }

  Ref<SceneObject> avatar, figure;
  Ref<kv_PlayerAnimator> driver;
};

TEST_F(FigureMovesTest, StepsInTheDirectionOfMovement) {
  struct Case {
    Vec3 velocity;
    const char* state;
  };
  // The larger component decides on diagonals: 3 to the right and 5 ahead is still "Forward", but
  // 5 to the right and 2 back is "Right".
  const std::vector<Case> cases{{{0, 0, 5}, "Forward"}, {{0, 0, -5}, "Back"},   {{5, 0, 0}, "Right"},
                                {{-5, 0, 0}, "Left"},   {{3, 0, 5}, "Forward"}, {{5, 0, 2}, "Right"},
                                {{5, 0, -2}, "Right"},  {{-5, 0, -2}, "Left"},  {{0, 0, 0}, "Stand"}};
  // With the avatar turned away from the world's axes, a driver that took the world's direction
  // for the avatar's own would choose the wrong state.
  avatar->SetRotation(Euler(0, 90, 0));
  for (const Case& one : cases) {
    driver->velocity = avatar->DirectionToWorld(one.velocity);
    Play(0.5f);
    EXPECT_EQ(Legs().name, one.state);
  }
  // The last case has left the velocity at 0, so only the turn can cause steps. The angle grows by
  // 5 degrees a frame from 300 to 445 and passes 360 on the way.
  for (int frame = 0; frame < 30; ++frame) {
    avatar->SetRotation(Euler(0, 300.0f + 5 * static_cast<float>(frame), 0));
    PlayFrame();
  }
  EXPECT_NE(Legs().name, "Stand") << "the figure turns without moving its feet";
  driver->SetGrounded(false);
  Play(0.5f);
  EXPECT_EQ(Legs().name, "Air");
}

TEST_F(FigureMovesTest, MonstersPlayTheRequestedJump) {
  ShowMonster("Character_17");
  for (const auto& [type, state] : {std::pair(0, "Hop"), {1, "LeapLeft"}, {2, "LeapRight"}, {3, "Leap"}}) {
    driver->JumpType = type;
    // Landing follows each leap, so that the next type starts from "Locomotion" again.
    for (const bool isLeaping : {true, false}) {
      driver->SetGrounded(!isLeaping);
      Play(0.5f);
      EXPECT_EQ(Legs().name, isLeaping ? state : "Locomotion");
    }
  }
}

// The keys for turning around and for facing an attacker turn the avatar within a single frame.
TEST_F(FigureMovesTest, DoesntRunWhenTurningSuddenly) {
  Play(0.5f);
  for (const float turn : {170.0f, -170.0f}) {
    avatar->SetRotation(Euler(0, turn, 0) * avatar->Rotation());
    // The state is checked in every frame, as a short burst of steps would be over by the end.
    for (int frame = 0; frame < 20; ++frame) {
      PlayFrame();
      EXPECT_EQ(Legs().name, "Stand") << turn;
    }
  }
}

// Each pass of the animation has two steps. Players hear one every 0.25 s while running, every 0.45 s while
// walking, and every 0.65 s while creeping. Sprinting must look faster than running.
TEST_F(FigureMovesTest, StepsMatchTheSpeed) {
  struct Case {
    Vec3 velocity;
    float stepTime;  // seconds
  };
  // The diagonal case has a length of about 10 (7.1 * 1.414), so it must step as often as running
  // straight ahead at 10.
  for (const Case& one : {Case{{0, 0, 14}, 0.2f}, Case{{0, 0, 10}, 0.25f}, Case{{7.1f, 0, 7.1f}, 0.25f},
                          Case{{0, 0, 5.4f}, 0.45f}, Case{{0, 0, -5.4f}, 0.45f}, Case{{-5.4f, 0, 0}, 0.45f},
                          Case{{0, 0, 2}, 0.65f}}) {
    driver->velocity = one.velocity;
    Play(0.5f);
    // The time of a state counts passes and goes on beyond 1, so the difference is the number of
    // passes in the two seconds. When running it should be 4: 2 s / 4 passes / 2 steps = 0.25 s.
    const float before = Legs().time;
    Play(2);
    EXPECT_NEAR(2 / (Legs().time - before) / 2, one.stepTime, 0.06f)
        << one.velocity.x << " " << one.velocity.z;
  }
}

// Otherwise, it seems to walk backwards.
TEST_F(FigureMovesTest, FeetAreLiftedWhileTheyMoveForward) {
  const auto expectSteps = [this](const std::string& name, float speed) {
    driver->velocity = {0, 0, speed};
    Play(0.5f);
    for (const char* foot : {"LeftFoot", "RightFoot"})
      EXPECT_GT(LiftOf(foot), 0.01f) << name << " at " << speed << " m/s: " << foot;
  };
  expectSteps("a player", 5.4f);
  for (const char* monster : {"Character_14", "Character_17", "Character_18", "Character_24"}) {
    ShowMonster(monster);
    expectSteps(monster, 4);
    // The name is compared as a std::string, since comparing two char pointers would compare
    // addresses.
    if (monster != std::string("Character_24")) expectSteps(monster, 1.5f);  // that one crawls
    // This comes last for each monster, because nothing in the loop switches crawling off again.
    driver->Anim()->SetBool("IsCrawl", true);
    expectSteps(monster, 3);
  }
}

// Boots of every size must neither sink into the ground nor let shots through.
TEST_F(FigureMovesTest, FeetStayOnTheGroundAndInTheirHitBoxes) {
  constexpr float kRoot = 0.9f, kCrouchedRoot = 1.0f, kDeepest = 0.03f, kSticksOut = 0.03f;  // metres
  for (const auto& [character, record] : ModelBook::Shared().All("characters").items()) {
    // Only the records of monsters name an animator. Their soles may rise higher, and they are not
    // tested crouching.
    const bool isMonster = record.contains("animator");
    const float highest = isMonster ? 0.11f : 0.03f;
    // The previous character's last velocity is still set and would otherwise move the new figure
    // while it appears.
    driver->velocity = Vec3(0);
    ShowMonster(character);
    driver->SetupSegments();
    for (const float crouch : {0.0f, 1.0f}) {
      if (crouch > 0 && isMonster) continue;
      driver->crouch = crouch;
      // The avatar's origin lies above the ground, which is at height 0: by 0.9 m when standing
      // and by 1 m when crouching.
      avatar->SetPosition(kUp * Lerp(kRoot, kCrouchedRoot, crouch));
      for (const Vec3 velocity : {Vec3(0), Vec3(0, 0, 1.5f), Vec3(0, 0, 5), Vec3(0, 0, 10), Vec3(0, 0, -5),
                                  Vec3(5, 0, 0), Vec3(-5, 0, 0)}) {
        SCOPED_TRACE(Format("{0} at {1}, {2} m/s, crouch {3}", character, velocity.x, velocity.z, crouch));
        driver->velocity = velocity;
        Play(0.5f);
        // The first frame replaces both extremes. `farthest` starts at 0, so vertices inside their
        // boxes don't change it.
        float lowest = 10, highestStep = -10, farthest = 0;
        for (int frame = 0; frame < 20; ++frame) {
          PlayFrame();
          const float sole = LowestOfFeet(farthest);
          lowest = std::min(lowest, sole);
          // The sole is the lowest point of both feet, so a lifted foot doesn't count while the
          // other one is down. Only a figure that floats with both feet exceeds the limit.
          highestStep = std::max(highestStep, sole);
        }
        EXPECT_GT(lowest, -kDeepest);
        EXPECT_LT(highestStep, highest);
        EXPECT_LT(farthest, kSticksOut);
      }
    }
    driver->crouch = 0;
  }
}

TEST_F(FigureMovesTest, TheGunPointsToTheTarget) {
  driver->readyAttack = true;
  // The reference can be kept for the whole test because the figure isn't replaced here.
  const SceneObject& gun = *GunHands::Find(*figure).right.body;
  for (const bool runs : {false, true}) {
    driver->velocity = {0, 0, runs ? 10.0f : 0.0f};
    for (const float up : {0.0f, 60.0f, -60.0f}) {
      LookUp(up);
      Play(2);
      for (int frame = 0; frame < 20; ++frame) {
        PlayFrame();
        // The direction is taken from the gun, not from the eyes, so the barrel itself has to line
        // up with the target.
        EXPECT_LT(Angle(gun.Forward(), driver->mTarget->Position() - gun.Position()), 10) << up << runs;
      }
    }
  }
}

TEST_F(FigureMovesTest, TheLeftHandMovesToAGripAndBack) {
  auto& hold = driver->Anim()->Owner().Add<IKControl>();
  SceneObject& grip = Create("Grip");
  const SceneObject& hand = *GunHands::Find(*figure).left.body->Parent();
  Play(0.1f);
  // The grip is about 0.11 m away from the hand (the root of 0.1² + 0.05²). Thus less than 0.05 m
  // means that the hand has moved there, and more than 0.08 m that it has let go.
  grip.SetPosition(hand.Position() + Vec3(0, 0.1f, 0.05f));
  hold.IKRoot = hold.AttackTarget = &grip;
  hold.ikActive = true;
  Play(1.1f);
  EXPECT_LT(Distance(hand.Position(), grip.Position()), 0.05f);
  // `ikActive` remains true, so the loss of the target alone must make the hand return.
  hold.AttackTarget = nullptr;
  Play(0.5f);
  // The weight changes by 1 per second: half of it is left after 0.5 s, and nothing after the
  // further 0.6 s.
  EXPECT_NEAR(hold.Weight, 0.5f, 0.05f);
  Play(0.6f);
  EXPECT_GT(Distance(hand.Position(), grip.Position()), 0.08f);
}

TEST_F(FigureMovesTest, StrikesUntilTheAttackEnds) {
  for (const auto& [type, state] : {std::pair(0, "Stab"), {1, "Slash"}, {2, "Punch"}, {3, "Saw"}}) {
    // The type must be set before the trigger, as it selects the state that the trigger leads to.
    driver->Anim()->SetInt("MeleeType", type);
    driver->Anim()->SetTrigger("UseStab");
    // The strike must still be playing after two seconds, so it is the second trigger that ends it
    // and not the length of the clip.
    Play(2);
    EXPECT_EQ(Arms().name, state);
    EXPECT_EQ(Arms().tag, "melee");
    driver->Anim()->SetTrigger("FinishStab");
    Play(0.5f);
    EXPECT_EQ(Arms().name, "Hold");
  }
}

TEST_F(FigureMovesTest, PlaysTheWholeRecoilOfASingleShot) {
  driver->readyAttack = driver->fire = true;
  PlayFrame();
  PlayFrame();
  // The trigger is released after two frames. The arms must still be in "Fire" two frames later
  // and return to "Aim" by themselves.
  driver->fire = false;
  PlayFrame();
  PlayFrame();
  EXPECT_EQ(Arms().name, "Fire");
  Play(0.2f);
  EXPECT_EQ(Arms().name, "Aim");
}

}
