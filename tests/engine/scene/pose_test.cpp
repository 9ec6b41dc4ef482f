/*
 * Checks how poses pass from a parent to its child, using two objects that the fixture links
 * beforehand. The tests set world or local values and read back the other kind, so both directions
 * of the conversion are covered. Many of the numbers follow from a quarter turn around y, which
 * maps local z to world x.
 */
#include "engine/scene/find.h"
#include "tests/support/world_test.h"

class PoseTest : public WorldTest {
 protected:
  SceneObject& body = Create("body");
  SceneObject& arm = body.AddChild("arm");
};

TEST_F(PoseTest, WorldPosesFollowTheParents) {
  body.SetPose({10, 0, 0}, Euler(0, 90, 0));
  body.SetLocalScale(Vec3(2));
  arm.SetLocalPosition({0, 0, 1});
  // The turn points local z along world x, and the scale doubles the distance: 10 + 2 * 1 = 12.
  EXPECT_TRUE(Near(arm.Position(), {12, 0, 0}));
  EXPECT_TRUE(Near(arm.Forward(), {1, 0, 0}));
  EXPECT_TRUE(Near(arm.ToLocal(arm.ToWorld({1, 2, 3})), {1, 2, 3}));

  arm.SetPosition({10, 1, 0});
  EXPECT_TRUE(Near(arm.LocalPosition(), {0, 0.5f, 0}));
  arm.TurnAround({10, 0, 0}, kForward, -90);
  EXPECT_TRUE(Near(arm.Position(), {11, 0, 0}));
}

TEST_F(PoseTest, ANewParentKeepsTheWorldOrLocalPose) {
  struct Case {
    Keep keep;
    Vec3 world, local;
  };
  // If the world pose is kept, the offset (-10, 0, 3) is turned back into (-3, 0, -10). If the
  // local pose is kept, (0, 0, 3) leads to 10 + 3 = 13 on world x.
  for (const Case& one :
       {Case{Keep::WorldPose, {0, 0, 3}, {-3, 0, -10}}, Case{Keep::LocalPose, {13, 0, 0}, {0, 0, 3}}}) {
    body.SetPose({10, 0, 0}, Euler(0, 90, 0));
    SceneObject& gun = Create("gun");
    gun.SetPosition({0, 0, 3});
    gun.SetParent(&body, one.keep);
    EXPECT_TRUE(Near(gun.Position(), one.world));
    EXPECT_TRUE(Near(gun.LocalPosition(), one.local));
  }
  body.SetParent(&arm);  // only logs a warning, because the object would become its own descendant
  EXPECT_EQ(body.Parent(), nullptr);
}

TEST_F(PoseTest, VersionChangesWithEveryWorldPose) {
  std::uint64_t last = arm.PoseVersion();
  const auto changed = [&] { return std::exchange(last, arm.PoseVersion()) != last; };
  EXPECT_FALSE(changed());
  body.SetPosition({1, 0, 0});
  EXPECT_TRUE(changed());
  arm.SetParent(nullptr);
  EXPECT_TRUE(changed());
  // `arm` has no parent now, so this move must leave its version alone.
  body.SetPosition({2, 0, 0});
  EXPECT_FALSE(changed());
}

TEST_F(PoseTest, PosesThatArentFiniteAreRefused) {
  body.SetPosition({1, 2, 3});
  body.SetPosition({NAN, 0, 0});
  EXPECT_EQ(body.Position(), Vec3(1, 2, 3));
  // The squares of 1e-30 and 1e30 don't fit into a float, so a length computed in floats is
  // useless for them.
  for (const float size : {0.0f, 1e-30f, 1e30f, NAN}) {  // only the last one isn't a finite number
    body.SetRotation(Quat(size, size, 0, 0));
    EXPECT_EQ(body.Rotation(), kNoTurn) << size;
  }
  body.SetRotation(Quat(0, 1e9f, 0, 0));
  EXPECT_EQ(body.Rotation(), Quat(0, 1, 0, 0));
}
