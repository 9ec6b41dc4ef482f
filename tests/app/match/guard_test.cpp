// A new kind of unit, built from everything that the game offers for them: a field of view, a side, orders,
// cover, and guns in the hands of a real figure.
#include "app/services.h"
#include "content/content.h"
#include "engine/animation/animator.h"
#include "engine/physics/rigid_body.h"
#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/ai/ai_gun_manager.h"
#include "game/match/ai/behavior_facades.h"
#include "game/match/ai/unit_controller.h"
#include "game/match/ai/view_area_trigger.h"
#include "tests/game/match/ai/skirmish.h"
#include "tests/support/hands.h"
#include "tests/support/world_test.h"

namespace {

// Builds a guard out of the game's own parts and lets it live through one encounter in an offline
// room. The view area reports an intruder, which makes the guard fire; the damage event makes it
// ask the cover system for a place and walk there through its behaviour facade. The fixture starts
// services, room and match, and registers the guard and its behaviour tree under names, as the
// room instantiates by name. The single test then goes through seeing, shooting, stabbing and
// hiding in this order, each step starting from the state that the last one left.
constexpr int kRifle = 1;
constexpr float kSees = 20;  // metres

// Fires at everyone it sees, and takes cover from attackers.
class Guard : public UnitController {
 public:
  Ref<kv_AIGunManager> guns;

 private:
  // Relies on Build having set `_viewArea`, `MyBehavior` and `guns` before the unit starts.
  void WhenStarted() override {
    _viewArea->OnViewTriggerEnterEvent.Add(this, &Guard::Fire);
    OnDamageRecievedEvent.Add(this, &Guard::TakeCover);
  }
  // The gun gets one update per enemy that enters the view, not one per frame. That is why the
  // test expects exactly one round to be missing.
  void Fire(Ref<SceneObject> enemy) {
    SetAttackTarget(enemy.Get());
    guns->CurrentGun()->AIInputUpdate();
  }
  // The amount of damage doesn't matter. The cover system must find a node, since the result is
  // used at once; the chosen control point depends on where the enemy is.
  void TakeCover(float, Attacker attacker) {
    const SceneObject* enemy = attacker.transform.Get();
    CoverNode* cover = CoverSystem::Instance()->GetOptimalNode(Owner(), enemy, kSees);
    MyBehavior->MoveTo(cover->GetControlPoint(enemy)->Position());
  }
};

class GuardTest : public WorldTest {
 protected:
  GuardTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Own::Login();
    PlayFabManager::Instance()->LogIn();
    // Offline mode has to be on before the room is created, so that no second player is needed.
    Rooms::SetOffline(true);
    Rooms::Create("room", {});
    // The room's messages are received in each frame, so time has to be played for them to arrive.
    Frame::At(Phase::Messages, Rooms::Receive);
    Play(0.5f);
    BuildField();
    AddMatch();
    // A sequence goes on to its next task only after the previous one has succeeded, so the unit
    // stays where it is until an order to move has arrived.
    Resources::Add("Trees/Guard", std::make_shared<TreeFile>(Json::parse(R"({
      "variables": { "DataHolder": "BehaviorDataHolderSharedVariable" }, "needs": ["DataHolder"],
      "root": { "task": "Sequence", "children": [{ "task": "IsMoveOrderRecieved" }, { "task": "MoveToPos" }] } })")));
    Template::Register("Prefabs/AI/BotTree", [](SceneObject& root) { root.Add<Tree>("Trees/Guard"); });
    Template::Register("Guard", Build);
  }

  static void AddSide(SceneObject& root, const char* layer) {
    root.layer = Physics::Layer(layer);
    root.Add<CapsuleCollider>();
    root.Add<RigidBody>().kinematic = true;
  }
  static void Build(SceneObject& root) {
    BuildSkirmishBot(root);
    // The layer must be set before SetBaseLayer reads it from the root below.
    AddSide(root, "EnemyLayer");
    SceneObject& eye = root.AddChild("Eye");
    auto& reach = eye.Add<SphereCollider>();
    reach.trigger = true;
    // The radius bounds the distance and the sector the direction. An intruder 8 m straight ahead
    // is within both.
    reach.radius = kSees;
    auto& view = eye.Add<ViewAreaTrigger>();
    view._sectorAngle = 90;
    // The guard itself is on another layer, so only the intruder's side can set off the view.
    view.layersName = {"AllyLayer"};
    view.SetBaseTransform(&root);
    view.SetBaseLayer(root.layer);

    SceneObject& body = *root.FindChild("Body");
    Instantiate(*Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network"), &body);
    auto& unit = root.Add<Guard>();
    unit._viewArea = &view;
    unit.MyBehavior = &root.Add<AIBehavior>();
    unit.guns = &root.AddChild("Guns").Add<kv_AIGunManager>();
    unit.guns->animatorContainer = &body;
    unit.guns->SetCurrentGunID(kRifle);
  }
};

}

TEST_F(GuardTest, SeesShootsStabsAndTakesCover) {
  SceneObject& cover = Create("Cover");
  // The cover lies to the side, away from the line between guard and intruder.
  cover.SetPosition({-8, 0, 0});
  cover.Add<CoverNode>()._coverPoints = {&cover};
  auto& guard = *Rooms::InstantiateForRoom("Guard", Vec3(0), kNoTurn, {})->Get<Guard>();
  auto& brain = *guard.Owner().GetBelow<UnitBehaviorInitializer>();
  // The facade and the data holder have to be connected to the instantiated tree before any order
  // can reach it.
  guard.MyBehavior->MyBehaviorTree = brain.BehaviorTree();
  brain.DataHolder()->Me.MovementSettings.Target = &Create("Order");
  PlayFrame();
  ASSERT_TRUE(guard.guns->TakeCurrentWeapon());
  const kv_Gun& rifle = *guard.guns->CurrentGun();
  EXPECT_EQ(rifle.GunID, kRifle);
  EXPECT_TRUE(rifle.Owner().IsBelow(guard.guns->m_HeatAnimator->Owner()));

  SceneObject& intruder = Create("Intruder");
  AddSide(intruder, "AllyLayer");
  intruder.SetPosition({0, 0, 8});
  Play(0.3f);
  EXPECT_EQ(guard.AttackTarget(), &intruder);
  // One round less than a full clip: the intruder has entered the view once.
  EXPECT_EQ(rifle.bulletsLeft, rifle.bulletsPerClip - 1);

  // The guard reacts to the player's melee key, but the player's loadout stays as it is.
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Input::HoldPointer(true);
  Press(Key::V);
  EXPECT_EQ(guard.guns->CurrentGunID(), guard.guns->CurrentLoadout()->Melee);
  EXPECT_EQ(guard.guns->CurrentLoadout()->PrimaryWeaponID, kRifle);
  // The blade is put away by itself, and the rifle returns without another key.
  Play(4);
  EXPECT_EQ(guard.guns->CurrentGunID(), kRifle);

  guard.OnDamage(5, {.transform = &intruder});
  Play(6);
  // The cover is 8 m away, so the guard has to walk at least 6.5 m within these six seconds.
  EXPECT_LT(Distance(guard.Owner().Position(), cover.Position()), 1.5f);
}
