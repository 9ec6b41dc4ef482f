/*
 * Plays a small test world and checks how rigid bodies fly, touch, come to rest, get drawn and set
 * off triggers. Throw makes a small moving sphere, and Place makes a named collider whose Witness
 * writes events into a list that the fixture owns. A test sets up its objects, lets time pass with
 * PlayFrame, Play or Frame::Run, and then reads poses, velocities or the list. TakeLines empties
 * that list, so each stage of a test sees just its own events, in the order in which they came.
 */
#include "engine/base/random.h"
#include "engine/physics/ball_joint.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/collider_group.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/frame.h"
#include "tests/support/blocks.h"
#include "tests/support/test_figure.h"
#include "tests/support/world_test.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Records which objects its object has touched, and where.
class Witness : public Component {
 public:
  // Not owned. While it is null, events still fill points and call then, but leave no text.
  std::vector<std::string>* lines = nullptr;
  std::vector<Vec3> points;
  std::function<void(Collider&)> then;

 private:
  // Writes the line before it calls then, so an event stays on record even if the handler destroys
  // one of the two objects. "Zone < Body" means that Zone's witness was told that Body came in.
  void Write(const std::string& what, Collider& other) {
    if (lines) lines->push_back(Owner().name + what + other.Owner().name);
    if (then) then(other);
  }
  void WhenTriggerEntered(Collider& other) override { Write(" < ", other); }
  void WhenTriggerLeft(Collider& other) override { Write(" > ", other); }
  void WhenTouched(const Contact& contact) override {
    // Stored for touches but not for triggers, so points.front() belongs to the first " x " line.
    points.push_back(contact.point);
    Write(" x ", *contact.collider);
  }
};

class BodiesTest : public WorldTest {
 protected:
  // Returns the body before any step has run, so a test can still change its mass or friction. The
  // radius of 0.05 matters to the tests: a grenade lying on ground at height 0 has its centre at
  // 0.05.
  RigidBody& Throw(Vec3 from, Vec3 velocity) {
    SceneObject& object = Create("Grenade");
    object.layer = Physics::Layer("Projectile");
    object.SetPosition(from);
    object.Add<SphereCollider>().radius = 0.05f;
    auto& body = object.Add<RigidBody>();
    body.SetVelocity(velocity);
    return body;
  }
  // C is the type of collider. A body made here is kinematic, so it doesn't fall and stays where
  // the test puts it. The witnesses share one list, which also shows the order of events between
  // objects.
  template <class C>
  Witness& Place(const std::string& name, Vec3 at, bool trigger, bool body) {
    SceneObject& object = Create(name);
    object.SetPosition(at);
    object.Add<C>().trigger = trigger;
    if (body) object.Add<RigidBody>().kinematic = true;
    Witness& witness = object.Add<Witness>();
    witness.lines = &lines;
    return witness;
  }
  std::vector<std::string> TakeLines() { return std::exchange(lines, {}); }

  std::vector<std::string> lines;
};

TEST_F(BodiesTest, AThrownGrenadeComesToRest) {
  AddBlock({0, -0.5f, 0}, {200, 1, 200});
  RigidBody& grenade = Throw({0, 1.5f, 0}, Vec3{0, 0.3f, 0.95f} * 17.0f);
  grenade.friction = 4, grenade.rollingFriction = 0.25f;
  while (grenade.Owner().Position().y > 0.06f) PlayFrame();
  // The loop ends once the centre is below 0.06, which is within a centimetre of lying on the
  // ground. What follows is mostly rolling, which the raised friction has to end after about 2.5
  // m.
  const float landed = grenade.Owner().Position().z;
  Play(2);
  EXPECT_NEAR(grenade.Owner().Position().z, landed + 2.5f, 1);
  EXPECT_LT(Length(grenade.Velocity()), 0.01f);
}

TEST_F(BodiesTest, FastGrenadesHitThinObjectsOnceOnTheirSurface) {
  // At 40 to 80 m/s a grenade crosses these 0.1 m in 1.25 to 2.5 ms, so looking at its position
  // after each step could miss the wall.
  Collider& wall = AddBlock({0, 0, 10}, {40, 40, 0.1f});
  SceneObject &figure = Create("Figure"), &bone = figure.AddChild("Bone");
  figure.SetPosition({0, 0, 5});
  figure.Add<ColliderGroup>().reach = 0.5f;  // its colliders are only updated when something comes close
  bone.layer = Physics::Layer("HitBox");
  bone.SetLocalRotation(Euler(0, 30, 20));
  bone.Add<BoxCollider>().size = {0.3f, 0.4f, 0.2f};
  bone.Add<RigidBody>().kinematic = true;
  Random dice(7);
  for (int i = 0; i < 1000; ++i) {
    // Even throws aim at the bone, odd ones at the wall. Goals on the wall have x of at least 2,
    // so even a throw from x = -1 passes nearly half a metre beside the bone, whose corners are
    // 0.27 m from its centre.
    const bool atBone = i % 2 == 0;
    const Vec3 goal =
        atBone ? bone.Position() : Vec3{dice.Between(2.0f, 9.0f), dice.Between(-5.0f, 5.0f), 10};
    const Vec3 from{dice.Between(-1.0f, 1.0f), dice.Between(-1.0f, 1.0f), dice.Between(-3.0f, 0.0f)};
    RigidBody& grenade = Throw(from, Normalize(goal - from) * dice.Between(40.0f, 80.0f));
    auto& witness = grenade.Owner().Add<Witness>();
    witness.lines = &lines;
    // The longest throw covers about 17.5 m, which takes 0.44 s at 40 m/s, so each grenade arrives
    // in this time.
    Play(0.5f);
    // A grenade may bounce off the bone and hit the wall, too.
    const std::vector<std::string> touched = TakeLines();
    ASSERT_FALSE(touched.empty()) << "throw " << i;
    EXPECT_EQ(touched.front(), atBone ? "Grenade x Bone" : "Grenade x Block") << "throw " << i;
    EXPECT_EQ(std::count(touched.begin(), touched.end(), touched.front()), 1) << "throw " << i;
    std::vector<Ref<Collider>> near;
    // A sphere as large as the grenade around the first point must meet the struck collider and no
    // other. The filter leaves out the grenade's own layer and triggers.
    Physics::Overlap(witness.points.front(), 0.05f, near, {~LayerBit(grenade.Owner().layer), false, {}});
    EXPECT_THAT(near, ElementsAre(Ref<Collider>(atBone ? bone.Get<Collider>() : &wall))) << "throw " << i;
    DestroyNow(&grenade.Owner());
  }
}

TEST_F(BodiesTest, GrenadesFollowTheAimingCurve) {
  RigidBody& grenade = Throw({0, 10, 0}, {3, 12, 20});
  Vec3 place{0, 10, 0}, velocity{3, 12, 20};
  for (int i = 0; i < 100; ++i) {
    // Velocity changes before place, and the engine has to use the same order. The other order
    // would lag behind by gravity times the step squared, once more in each step, and soon exceed
    // the 2 mm.
    velocity += Physics::Gravity() * Frame::kPhysicsStep;
    place += velocity * Frame::kPhysicsStep;
    PlayFrame();
    ASSERT_LT(Distance(grenade.Owner().Position(), place), 0.002f) << "step " << i;
  }
}

TEST_F(BodiesTest, ThingsAreDrawnFlyingEvenlyAtEachFrameRate) {
  constexpr float kSpeed = 10;
  for (const int rate : {60, 144}) {
    SCOPED_TRACE(rate);
    const RigidBody& thrown = Throw(Vec3(0), {0, 0, kSpeed});
    const float frame = 1 / static_cast<float>(rate);
    float last = 0;
    for (int i = 0; i < rate; ++i) {
      Frame::Run(frame);
      const Vec3 place = thrown.Owner().Position(), followed = Physics::DrawnPosition(thrown);
      // The drawn pose lasts as long as the BetweenSteps object. The lambda ends its life before
      // the next checks, which expect the object back at the place of the last physics step.
      const auto drawn = [&thrown] {
        const Physics::BetweenSteps falling;
        return thrown.Owner().Position();
      }();
      EXPECT_EQ(drawn, followed) << "a camera can't follow it evenly";
      EXPECT_EQ(thrown.Owner().Position(), place) << "the game's rules must not notice drawing";
      // Skips the first frames, in which the grenade may still be drawn at its start. Later it
      // must advance evenly, by 10 / 144 = 0.069 m a frame at the higher rate.
      if (last > 0) {
        EXPECT_NEAR(drawn.z - last, kSpeed * frame, 0.001f);
      }
      last = drawn.z;
    }
  }
}

TEST_F(BodiesTest, ThingsMovedByCodeAreDrawnInTheirNewPlace) {
  SceneObject& thrown = Throw(Vec3(0), {0, 0, 10}).Owner();
  Play(0.5f);
  // Blending from the old place to the new one would draw the object somewhere between the two
  // heights. The tolerance of 0.5 m is for its fall during the ten frames.
  thrown.SetPosition({0, 50, 0});
  for (int i = 0; i < 10; ++i) {
    Frame::Run(1 / 144.0f);
    const Physics::BetweenSteps falling;
    EXPECT_NEAR(thrown.Position().y, 50, 0.5f) << "frame " << i;
  }
}

TEST_F(BodiesTest, ForcesActInOneStepAndNotOnKinematicBodies) {
  RigidBody& body = Throw({0, 100, 0}, Vec3{0});
  body.mass = 2;
  // 100 / 2 is an acceleration of 50, which adds 1 m/s in a step of 0.02 s. The second frame adds
  // nothing, as a force lasts for one step. The impulse below adds 2 / 2 = 1 m/s at once, without
  // a step.
  body.AddForce({100, 0, 0});
  PlayFrame();
  EXPECT_NEAR(body.Velocity().x, 1, 1e-3f);
  PlayFrame();
  EXPECT_NEAR(body.Velocity().x, 1, 1e-3f);
  body.AddImpulse({2, 0, 0});
  EXPECT_NEAR(body.Velocity().x, 2, 1e-3f);
  // The offset along x crossed with a force along z gives a torque of -0.05 about y, hence the
  // negative spin.
  body.AddForceAt({0, 0, 1}, body.Owner().Position() + Vec3{0.05f, 0, 0});
  PlayFrame();
  EXPECT_LT(body.AngularVelocity().y, -0.1f);

  body.kinematic = true;
  // If this were kept until the body moves freely again, it would appear as 50 m/s and carry it 1
  // m in a single step.
  body.AddImpulse({100, 0, 0});
  const Vec3 place = body.Owner().Position();
  Play(0.1f);
  EXPECT_EQ(body.Owner().Position(), place);
  body.kinematic = false;  // it starts at rest, at its current position
  body.Owner().SetPosition({5, 50, 0});
  PlayFrame();
  EXPECT_LT(Distance(body.Owner().Position(), {5, 50, 0}), 0.01f);

  // Before the next physics step, the object returns to its pool and is used again.
  body.AddForce({100, 0, 0});
  body.Owner().SetActive(false);
  body.Owner().SetActive(true);
  PlayFrame();
  // A force that outlived the deactivation would give 1 m/s here, as in the first step of this
  // test.
  EXPECT_EQ(body.Velocity().x, 0);
}

TEST_F(BodiesTest, BodiesFallAgainWhenTheGroundDisappears) {
  BoxCollider& ground = AddBlock({0, -0.5f, 0}, {10, 1, 10});
  AddBlock({0, -5.5f, 0}, {10, 1, 10});
  SceneObject& crate = Create("Crate");
  crate.SetPosition({0, 2, 0});
  crate.Add<BoxCollider>();
  crate.Add<RigidBody>();
  Play(4);
  EXPECT_NEAR(crate.Position().y, 0.5f, 0.02f);
  // The crate has come to rest by now and nothing new touches it, so the loss of its support has
  // to set it moving. It then lands with its centre 0.5 above the lower block's top at -5.
  ground.SetEnabled(false);
  Play(4);
  EXPECT_NEAR(crate.Position().y, -4.5f, 0.02f);
}

TEST_F(BodiesTest, BodiesAtRestAreNotWokenByDistantChanges) {
  AddBlock({0, -0.5f, 0}, {40, 1, 40});
  SceneObject& crate = Create("Crate");
  crate.SetPosition({0, 0.5f, 0});
  crate.Add<BoxCollider>();
  crate.Add<RigidBody>();
  Play(4);
  // Must stay the same while another body appears, vanishes and appears again 10 m away.
  const std::uint64_t resting = crate.PoseVersion();
  RigidBody& other = Throw({10, 1, 0}, Vec3{0});
  Play(0.5f);
  DestroyNow(&other.Owner());
  Throw({10, 1, 0}, Vec3{0});
  Play(0.5f);
  EXPECT_EQ(crate.PoseVersion(), resting);
}

TEST_F(BodiesTest, MovingGroundCarriesBodiesUntilItStops) {
  BoxCollider& ground = AddBlock({0, -0.5f, 0}, {10, 1, 10});
  SceneObject& crate = Create("Crate");
  crate.SetPosition({0, 0.5f, 0});
  crate.Add<BoxCollider>();
  crate.Add<RigidBody>().sleepThreshold = 0;
  // The ground goes 50 times 0.02 m, so 1 m sideways and then 1 m down.
  for (const Vec3 way : {Vec3(0.02f, 0, 0), Vec3(0, -0.02f, 0)}) {
    for (int frame = 0; frame < 50; ++frame) {
      ground.Owner().SetPosition(ground.Owner().Position() + way);
      PlayFrame();
    }
    Play(0.5f);
    // Measured relative to the ground after half a second of settling. A crate that kept the
    // ground's speed of about 1 m/s would drift away from this place during the next second.
    const Vec3 place = crate.Position() - ground.Owner().Position();
    EXPECT_LT(Distance(place, {0, 1, 0}), 0.2f);
    Play(1);
    EXPECT_LT(Distance(crate.Position() - ground.Owner().Position(), place), 0.01f);
  }
}

TEST_F(BodiesTest, PlacingAnObjectBesideACrateOnlyPushesItAside) {
  AddBlock({0, -0.5f, 0}, {100, 1, 100});
  SceneObject& crate = Create("Crate");
  crate.SetPosition({0, 0.5f, 0});
  crate.Add<BoxCollider>();
  crate.Add<RigidBody>();
  SceneObject& avatar = Create("Avatar");
  avatar.layer = Physics::Layer("Movers");
  avatar.SetPosition({-40, 0.9f, 0});
  avatar.Add<CharacterMover>();
  Play(0.5f);
  // Overlaps the crate by 0.1 m, as the mover's radius is 0.4 and the crate's side is at -0.5.
  // Taken as a motion within one step, the jump of 39.2 m would be nearly 2000 m/s and fling the
  // crate away.
  avatar.SetPosition({-0.8f, 0.9f, 0});
  Play(2);
  EXPECT_GT(crate.Position().x, 0.05f);
  EXPECT_LT(crate.Position().x, 1);
}

TEST_F(BodiesTest, MovesBeforeAnythingFellDontPushBodies) {
  SceneObject& door = AddBlock({0, 0, 0}, {1, 2, 1}).Owner();
  DestroyNow(&Throw({0, 50, 0}, Vec3{0}).Owner());
  // Covers the moves that follow a step with a falling body and those that follow a step without
  // one.
  for (const bool falls : {true, false}) {
    RigidBody* other = falls ? &Throw({0, 100, 0}, Vec3{0}) : nullptr;
    PlayFrame();
    if (other) DestroyNow(&other->Owner());
    // The door goes 0.9 m while nothing falls. If these moves were saved up for the next body's
    // first step, they would count as 45 m/s.
    for (int frame = 0; frame < 45; ++frame) {
      door.Move({0.02f, 0, 0});
      PlayFrame();
    }
    // The door's side is 0.5 from its centre and the shell's radius is 0.05, so at 0.549 the two
    // overlap by 1 mm and any speed of the door is passed on at once.
    const RigidBody& shell = Throw(door.Position() + Vec3{0.549f, 0, 0}, Vec3{0});
    Play(0.1f);
    EXPECT_LT(shell.Velocity().x, 0.5f);
  }
}

TEST_F(BodiesTest, AHardPushNeitherTearsAFigureNorMovesItThroughAWall) {
  AddBlock({0, -0.5f, 0}, {200, 1, 200});
  AddBlock({0, 5, 8}, {200, 20, 0.2f});
  SceneObject& root = Create("Figure");
  root.SetPosition({0, 1, 0});
  const TestFigure figure = BuildTestFigure(root);
  Play(0.1f);
  for (SceneObject* bone : figure.bones) {
    bone->layer = Physics::Layer("Fallen");
    // Has to come before the impulse, which a kinematic body would not take up.
    bone->Get<RigidBody>()->kinematic = false;
    bone->Get<RigidBody>()->AddImpulse({0, 300, 3000});
  }
  Play(4);
  for (const SceneObject* bone : figure.bones) {
    EXPECT_GT(bone->Position().y, -0.1f) << bone->name;
    EXPECT_LT(bone->Position().y, 0.6f) << bone->name;
    EXPECT_LT(bone->Position().z, 7.9f) << bone->name;
    if (const BallJoint* joint = bone->Get<BallJoint>()) {
      const SceneObject& above = joint->other->Owner();
      EXPECT_LT(Distance(bone->Position(), above.Position()), 0.45f) << bone->name;
    }
  }
}

TEST_F(BodiesTest, TriggersReportMoversAndBodies) {
  Place<BoxCollider>("Zone", {0, 0, 0}, true, false);
  Place<BoxCollider>("Block", {0.2f, 0, 0}, false, false);
  Place<BoxCollider>("OtherZone", {0.2f, 0, 0}, true, false);
  Witness& box = Place<SphereCollider>("Body", {5, 0, 0}, false, true);
  Witness& mover = Place<CharacterMover>("Mover", {0, 5, 0}, false, false);
  // Switched off before the first step, so none of the later lists may name it. Zone and Block
  // overlap from the start, but a trigger doesn't report a collider that has neither a body nor a
  // mover.
  FindByName("OtherZone")->SetActive(false);
  PlayFrame();
  EXPECT_THAT(TakeLines(), IsEmpty());
  box.Owner().SetPosition({0.9f, 0, 0});
  PlayFrame();
  EXPECT_THAT(TakeLines(), ElementsAre("Zone < Body", "Body < Zone"));
  mover.Owner().SetPosition({0, 1, 0});
  // One object comes and another goes before the same step; the list expects leaving to be
  // reported before entering.
  box.Owner().SetPosition({5, 0, 0});
  Play(0.1f);
  EXPECT_THAT(TakeLines(), ElementsAre("Zone > Body", "Body > Zone", "Zone < Mover", "Mover < Zone"));

  Collider& zone = *FindByName("Zone")->Get<Collider>();
  zone.SetEnabled(false);
  // Off and on again between two steps counts as a new start: the mover enters once more, without
  // having been reported as leaving.
  zone.SetEnabled(true);
  PlayFrame();
  EXPECT_THAT(TakeLines(), ElementsAre("Zone < Mover", "Mover < Zone"));
  // An object that is switched off inside a trigger causes no event on either side.
  mover.Owner().SetActive(false);
  PlayFrame();
  EXPECT_THAT(TakeLines(), IsEmpty());
}

TEST_F(BodiesTest, HandlersMayDestroyTheCollidersOfAnEvent) {
  Witness& kit = Place<BoxCollider>("Kit", {0, 0, 0}, true, false);
  Place<SphereCollider>("First", {5, 0, 0}, false, true);
  Place<SphereCollider>("Second", {5, 0, 0}, false, true);
  // Both spheres reach the kit before the same step. Once the first event has destroyed it,
  // neither First's own side of that event nor anything about Second may follow.
  kit.then = [&](Collider&) { Destroy(&kit.Owner()); };
  FindByName("First")->SetPosition(Vec3{0});
  FindByName("Second")->SetPosition(Vec3{0});
  Play(0.1f);
  EXPECT_THAT(TakeLines(), ElementsAre("Kit < First"));
}

}
