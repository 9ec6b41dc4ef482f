// A new kind of unit, built from everything that the game offers for them: a field of view, a side, orders
// and cover.
#include "engine/physics/rigid_body.h"
#include "game/match/ai/behavior_facades.h"
#include "game/match/ai/unit_controller.h"
#include "game/match/ai/view_area_trigger.h"
#include "tests/game/account/store_test.h"
#include "tests/game/match/ai/skirmish.h"

namespace {

class UnitsTest : public StoreTest {
 protected:
  // The skirmish is prepared before a test body runs, so units can be created from its first line
  // on.
  UnitsTest() { PrepareSkirmish(); }

  // Adds a unit that sees 10 m ahead.
  static UnitController& AddUnit(const std::string& name, Vec3 at, const char* own, const char* enemies) {
    // The parts of a unit are built in a fixed order: body, eye, controller. The controller comes
    // last because it is given the finished view area.
    SceneObject& root = Create(name);
    root.layer = Physics::Layer(own);
    root.SetPosition(at);
    root.Add<CapsuleCollider>();
    root.Add<RigidBody>().kinematic = true;
    SceneObject& eye = root.AddChild("Eye");
    // The eye stays inactive until its angle, base transform and layers are set, so it becomes
    // active only with complete settings.
    eye.SetActive(false);
    auto& sphere = eye.Add<SphereCollider>();
    sphere.trigger = true;
    sphere.radius = 10;
    auto& view = eye.Add<ViewAreaTrigger>();
    view._sectorAngle = 90;
    view.SetBaseTransform(&root);
    view.layersName = {enemies};
    view.SetBaseLayer(root.layer);
    eye.SetActive(true);
    auto& unit = root.Add<UnitController>();
    unit._viewArea = &view;
    return unit;
  }
  static UnitController& AddAlly(const std::string& name, Vec3 at) {
    return AddUnit(name, at, "AllyLayer", "EnemyLayer");
  }
};

TEST_F(UnitsTest, AUnitSeesAttacksObeysAndChangesSides) {
  auto& unit = AddUnit("Sentry", {0, 0, 0}, "EnemyLayer", "AllyLayer");
  // All three allies are within the 10 m of the eye. Hidden is about 7.2 m away and some 34
  // degrees off the forward axis, so it is in the sector and only the wall can conceal it.
  auto &ahead = AddAlly("Ahead", {0, 0, 6}), &hidden = AddAlly("Hidden", {4, 0, 6});
  AddAlly("Behind", {0, 0, -6});
  SceneObject& wall = Create("Wall");
  // The wall stands exactly halfway between the unit at (0, 0) and Hidden at (4, 6), and clear of
  // the straight line to Ahead.
  wall.SetPosition({2, 0, 3});
  wall.Add<BoxCollider>().size = {1, 8, 1};
  ViewAreaTrigger& eye = *unit._viewArea;
  std::vector<std::string> seen;
  eye.OnViewTriggerEnterEvent.Add([&](Ref<SceneObject> who) { seen.push_back(who->name); });
  Play(0.3f);
  // The list of items holds whatever is in the sphere, Behind included. The enter event is
  // stricter and needs the sector and a free line of sight.
  EXPECT_EQ(eye.AllItems().size(), 3u);
  EXPECT_EQ(eye.GetEnemy(), &ahead.Owner());
  EXPECT_THAT(seen, testing::ElementsAre("Ahead"));
  DestroyNow(&wall);
  Play(0.2f);
  // Removing the wall reports Hidden without any movement. Ahead isn't reported a second time, and
  // Behind never is.
  EXPECT_THAT(seen, testing::ElementsAre("Ahead", "Hidden"));

  // Orders are written to the data of its behaviour tree.
  auto& orders = unit.Owner().Add<AIBehavior>();
  orders.MyBehaviorTree = &unit.Owner().Add<Tree>("Trees/Counting");
  // The test keeps a pointer to the same data that the tree holds, so it can read what the orders
  // write there.
  const auto data = std::make_shared<BehaviorDataHolder>();
  orders.MyBehaviorTree->SetVariableValue("DataHolder", data);
  unit.MyBehavior = &orders;
  unit.NewVersionAI = true;
  orders.SetFear(true);
  unit.SetAttackTarget(&ahead.Owner());
  EXPECT_FALSE(data->Enemy.Root) << "a unit that is afraid must not attack";
  orders.SetFear(false);
  unit.SetAttackTarget(&ahead.Owner());
  EXPECT_EQ(data->Enemy.Root, &ahead.Owner());
  Play(0.2f);
  EXPECT_EQ(eye.CurrentVisibleMarkers().size(), 1u);

  SceneObject& place = Create("Place");
  data->Me.MovementSettings.Target = &place;
  // The blow comes from Hidden, and the order moves the existing target object to where the
  // attacker stands, so the position of place itself is checked.
  orders.OnDamage(5, {.transform = &hidden.Owner()});
  EXPECT_EQ(place.Position(), hidden.Owner().Position());
  EXPECT_TRUE(data->Me.MovementSettings.IsMoveOrderRecieved);

  // Both units have a target before the effect starts, otherwise the check that it clears both
  // would prove nothing.
  ahead.SetAttackTarget(&unit.Owner());
  unit.HypnotizmEffect(ahead, 1);
  EXPECT_FALSE(ahead.AttackTarget() || unit.AttackTarget());
  EXPECT_EQ(unit.Owner().layer, Physics::Layer("AllyLayer"))
      << "units on the other side must see it as one of theirs";
  // After 0.5 s the effect still holds, and after 1.5 s in all it is over: the old layer is back
  // and the allies are targets again.
  Play(0.5f);
  EXPECT_FALSE(eye.GetEnemy()) << "units on its new side must not be targets";
  Play(1);
  EXPECT_EQ(unit.Owner().layer, Physics::Layer("EnemyLayer"));
  EXPECT_TRUE(eye.GetEnemy());
}

TEST_F(UnitsTest, ATrapDestroysItselfAndItsVictim) {
  SceneObject& trap = Create("Trap");
  trap.SetActive(false);
  trap.Add<SphereCollider>().trigger = true;
  trap.Add<DestroyTrigger>().layersName = {"AllyLayer"};
  trap.SetActive(true);
  // These are Ref objects because two of the three are destroyed while the test runs, and a Ref
  // can still be tested after that.
  const Ref<SceneObject> gone[] = {&trap, &AddAlly("Careless", {0, 0, 0}).Owner()};
  const Ref<SceneObject> safe = &AddAlly("Careful", {0, 0, 6}).Owner();
  Play(0.2f);
  EXPECT_TRUE(!gone[0] && !gone[1] && safe);
}

TEST_F(UnitsTest, CoverIsChosenAndItsPlacesReserved) {
  const auto addCover = [](Vec3 at) -> CoverNode& {
    SceneObject& object = Create("Cover");
    object.SetPosition(at);
    auto& node = object.Add<CoverNode>();
    // The order matters for the checks below: index 0 is the point at -1 and index 1 the one at
    // +1, so those of near are at x = 2 and x = 4.
    for (const float aside : {-1.0f, 1.0f}) {
      SceneObject& point = object.AddChild("Point");
      point.SetLocalPosition({aside, 0, 0});
      node._coverPoints.emplace_back(&point);
    }
    return node;
  };
  const SceneObject& unit = Create("Unit");
  SceneObject& target = Create("Target");
  target.SetPosition({20, 0, 0});
  auto &near = addCover({3, 0, 0}), &between = addCover({10, 0, 0}), &far = addCover({-5, 0, 0});
  const CoverSystem& cover = *CoverSystem::Instance();
  // The node between is 10 m from the target, which is within 12 but not within 5. With 5 the
  // result is null although near is only 3 m from the unit, so the limit isn't a distance from the
  // unit.
  EXPECT_EQ(cover.GetOptimalNode(unit, &target, 12), &between);
  EXPECT_EQ(cover.GetOptimalNode(unit, &target, 5), nullptr);
  // Despite the name, the closest node doesn't win: near (3 m) and far (5 m) are both within 6 m
  // of the unit, and far is returned. A limit of 4 leaves only near.
  EXPECT_EQ(cover.GetNearestNode(unit, &target, 6), &far);
  EXPECT_EQ(cover.GetNearestNode(unit, &target, 4), &near);

  // Each successful call reserves the point that it returns. The first is 18 m from the target and
  // the second 16 m, and a third call finds nothing.
  SceneObject* const first = near.GetControlPoint(&target);
  EXPECT_EQ(first, near._coverPoints[0]) << "the point farther from the target must be chosen";
  EXPECT_EQ(near.GetControlPoint(&target), near._coverPoints[1]);
  EXPECT_FALSE(near.GetControlPoint(&target) || near.IsContainEmptyPoint());
  near.ReleasePoint(*first);
  EXPECT_EQ(near.GetControlPoint(&target), first);
  // Both points are reserved again here, yet a path point is still returned: the one at x = 4,
  // which is closer to x = 9.
  EXPECT_EQ(near.GetNextPathPoint({9, 0, 0}), near._coverPoints[1]);
}

}
