// Hit boxes, and bodies that fall.
#include "content/content.h"
#include "content/match/avatars.h"
#include "content/match/screen/screen.h"
#include "engine/animation/animator.h"
#include "engine/physics/casts.h"
#include "engine/physics/colliders.h"
#include "engine/physics/layers.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/scene/template.h"
#include "game/match/event_handler.h"
#include "game/match/hud/pause_screen.h"
#include "game/match/player/body_part.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/player_animator.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/ragdoll.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/gun_parts.h"
#include "tests/support/blocks.h"
#include "tests/support/world_test.h"

namespace {

// Provides a floor whose top lies at y = 0 and a figure that stands on it. The tests measure
// heights from that level, so a hip height below 0.4 means that the body lies down.
class BodiesTest : public WorldTest {
 protected:
  BodiesTest() {
    RegisterContent();
    AddBlock({0, -0.5f, 0}, {100, 1, 100});
  }

  // Adds a standing figure with a gun that has one part.
  kv_BodyPartManager& AddBody() {
    // The avatar is found by this name when a test destroys it and keeps only the body.
    SceneObject& avatar = Create("Ann");
    avatar.SetPosition({0, 0.9f, 0});
    avatar.Add<kv_PlayerDamageManager>();
    kv_BodyPartManager& body = AddAvatarBody(avatar).hitBoxes;
    SceneObject& figure = Instantiate(
        *Resources::Load<Template>("Prefabs/Character/Character_01/p_Character_01_Network"), &body.Owner());
    // The gun hangs in the right hand. Its body is kinematic and its collider is off, so while the
    // figure stands, physics doesn't pull it away and shots don't hit it.
    gun = &GunHands::Find(figure).right.body->AddChild("gun").AddChild("barrel");
    auto& part = gun->Add<NetworkGunPart>();
    part._bodyGun = &gun->Add<RigidBody>();
    part._bodyGun->kinematic = true;
    part._bodyGunColl = &gun->Add<BoxCollider>();
    part._bodyGunColl->SetEnabled(false);
    gun->Get<BoxCollider>()->size = {0.05f, 0.1f, 0.5f};
    gun->layer = Physics::Layer("Fallen");
    // Init comes last, when the figure and the gun are already below the body.
    body.Init();
    return body;
  }
  static Vec3 HipsOf(const SceneObject& figure) { return figure.FindChild("Skeleton/Hips")->Position(); }

  Ref<SceneObject> gun;
};

TEST_F(BodiesTest, HitBoxesCoverTheBodyButNotTheGun) {
  kv_BodyPartManager& body = AddBody();
  body.HitBoxTag = "LocalPlayer";
  // AddBody has called Init once already. The second call applies the new tag, and it must not
  // give a bone a second kv_BodyPart, which the loop checks.
  body.Init();
  EXPECT_EQ(body.HitBoxs.size(), 16u);
  int heads = 0;
  for (const auto& part : body.HitBoxs) {
    const SceneObject& bone = part.m_Collider->Owner();
    EXPECT_EQ(bone.tag, "LocalPlayer");
    EXPECT_EQ(bone.GetAll<kv_BodyPart>().size(), 1u);
    EXPECT_EQ(bone.Get<kv_BodyPart>()->HealtScript, body.Root().Get<kv_PlayerDamageManager>());
    // The flag counts as 1 or 0, so the sum is the number of boxes that take head shots.
    heads += bone.Get<kv_BodyPart>()->TakeHeatShot;
  }
  EXPECT_EQ(heads, 1);
  EXPECT_EQ(gun->tag, "");
  // Beside the arms, and along the seams between the boxes.
  for (const float side : {-0.08f, 0.0f, 0.08f}) {
    // Each ray starts two units before the point at z = 0 and ends two units behind it, so it
    // crosses the whole body. The slope tilts it up or down by at most 0.3 per unit of length.
    for (float slope = -0.3f; slope < 0.3f; slope += 0.02f) {
      const Vec3 way = Normalize({0, slope, 1});
      for (float height = 0.95f; height < 1.82f; height += 0.005f)
        EXPECT_TRUE(Physics::Ray(Vec3(side, height, 0) - way * 2.0f, way, 4))
            << "a shot passes through the body at " << height << ", " << side << " aside, slope " << slope;
    }
  }
  // The boxes must not be too large either: this ray passes the neck 0.14 to the side, and has to
  // miss.
  EXPECT_FALSE(Physics::Ray({0.14f, 1.52f, -2}, kForward, 4)) << "a shot over the shoulder hits";
}

TEST_F(BodiesTest, DeadFiguresFallAwayFromTheShotAndDropTheirGun) {
  kv_BodyPartManager& body = AddBody();
  // This reference becomes empty when the body is destroyed, which the last line checks.
  const Ref<SceneObject> object = &body.Owner();
  const SceneObject& figure = *object->Children().front();
  Play(0.1f);
  body.Ragdolled({0, 0, 1.5f});
  // The body must outlive its avatar. If it were still attached, it would vanish here, and the
  // figure that is used below with it.
  Destroy(FindByName("Ann"));
  Play(3);
  const Vec3 hips = HipsOf(figure);
  EXPECT_GT(hips.z, 0.8f);
  EXPECT_LT(hips.z, 3);
  EXPECT_LT(std::abs(hips.x), 1);
  EXPECT_LT(hips.y, 0.4f);
  EXPECT_GT(hips.y, 0);
  EXPECT_LT(gun->Position().y, 0.4f);
  Play(1);
  EXPECT_LT(Distance(HipsOf(figure), hips), 0.05f) << "the body still moves after coming to rest";
  // The body has lain for 4 seconds so far and was still needed for the check above. After 5.1
  // seconds it has to be gone.
  Play(1.1f);
  EXPECT_FALSE(object);
}

TEST_F(BodiesTest, DeadFiguresLieStillOnStairs) {
  for (int step = 1; step <= 8; ++step) {
    const float height = 0.3f * static_cast<float>(step);
    // Each block reaches from the floor up to its step, so its centre is at half the height. The
    // first is 0.3 high at z = 0.4, the eighth 2.4 high at z = 3.2.
    AddBlock({0, height / 2, 0.4f * static_cast<float>(step)}, {4, height, 0.4f});
  }
  kv_BodyPartManager& body = AddBody();
  Play(0.1f);
  body.Ragdolled({0, 0, 1.5f});
  Play(4);
  // The first step is 0.3 high, so hips above that show that the body lies on the stairs and not
  // on the floor in front of them.
  EXPECT_GT(HipsOf(*body.Owner().Children().front()).y, 0.3f);
  float farthest = 0;  // longest distance that a limb moves in a frame
  for (int frame = 0; frame < 25; ++frame) {
    std::vector<Vec3> places;
    // The places are stored in the order of mRigidBody, so that the index finds the same limb
    // again after the frame.
    for (const auto& bone : body.mRigidBody) places.push_back(bone->Owner().Position());
    PlayFrame();
    for (std::size_t i = 0; i < places.size(); ++i)
      farthest = std::max(farthest, Distance(body.mRigidBody[i]->Owner().Position(), places[i]));
  }
  EXPECT_LT(farthest, 0.01f);
}

TEST_F(BodiesTest, FiguresThrownIntoTheAirComeDownAgain) {
  kv_BodyPartManager& body = AddBody();
  Play(0.1f);
  body.Ragdolled({0, 2.5f, 0});  // an explosion below the figure
  Play(3);
  float lowest = 10;
  // One limb near the floor is enough, however the body has landed. The start value of 10 only has
  // to be higher than a limb can be by then.
  for (const auto& bone : body.mRigidBody) lowest = std::min(lowest, bone->Owner().Position().y);
  EXPECT_LT(lowest, 0.3f);
}

// --- the local player's own body ---

class OwnRagdollTest : public BodiesTest {
 protected:
  // A scene with only the room menu of a match, which doesn't wait for anything, and its hidden pages.
  OwnRagdollTest() {
    // This function builds the scene when Load is called below, not here.
    Scenes::Register("Match", [] {
      SceneObject& root = Create("GameManager");
      auto& manager = root.Add<kv_GameManager>();
      manager.m_RoomCamera = &Create("Overview").Add<Camera>();
      auto& menu = root.Add<kv_RoomMenu>();
      root.Add<kv_Crosshair>();
      menu.SetEnabled(false);
      menu.showMenu = false;
      SceneObject& screen = BuildMatchScreen();
      screen.SetActive(false);
      // The screen is inactive by now, so the search has to include inactive objects.
      menu.PausePanel = screen.GetBelow<PauseController>(true);
      AddBlock({0, -0.5f, 0}, {100, 1, 100});
    });
    Scenes::Load("Match");
    PlayFrame();
    menu = Find<kv_RoomMenu>();
  }
  // Replaces the standing body by a ragdoll, as when the own player dies. The guns have to be
  // handed over while both objects exist, and RespawnAfter then starts the countdown of 5 seconds.
  // The last argument pushes the ragdoll along x.
  void Die() {
    kv_BodyPartManager& body = AddBody();
    Play(0.1f);
    ragdoll = &Instantiate(*Resources::Load<Template>("Ragdoll"));
    body.SetKinematic(false);
    body.RagdolledGuns(ragdoll.Get());
    ragdoll->Get<kv_Ragdoll>()->RespawnAfter(5, "Bob", "image_rifle", 1, 2, {1.5f, 0, 0});
  }

  Ref<SceneObject> ragdoll;
  Ref<kv_RoomMenu> menu;
};

TEST_F(OwnRagdollTest, FallsAndStaysUntilTheRespawn) {
  Die();
  Play(2);
  // 2 of the 5 seconds have passed, so 3 are left.
  EXPECT_NEAR(menu->RespawnIn, 3, 0.05f);
  const Vec3 hips = HipsOf(ragdoll->GetBelow<Animator>()->Owner());
  EXPECT_GT(hips.x, 0.8f);
  EXPECT_GT(hips.y, 0);
  EXPECT_LT(hips.y, 0.4f);
  // The ragdoll still exists after 4.9 seconds and is gone after 5.1.
  Play(2.9f);
  EXPECT_TRUE(ragdoll);
  Play(0.2f);
  EXPECT_FALSE(ragdoll);
  EXPECT_EQ(menu->RespawnIn, 0);
}

TEST_F(OwnRagdollTest, DisappearsWhenThePanelOpensOrTheRoundEnds) {
  // The first pass opens the panel, the second ends the round. Each needs a new ragdoll, as the
  // last one has disappeared.
  for (const bool roundEnds : {false, true}) {
    Die();
    Play(2);
    ASSERT_TRUE(ragdoll);
    // The cast gives both branches the type void, which the conditional operator needs here.
    roundEnds ? kv_EventHandler::OnRoundEndEvent() : static_cast<void>(menu->showMenu = true);
    Play(0.05f);
    EXPECT_FALSE(ragdoll);
    // The panel must be closed again, or the next ragdoll would disappear because of it and not
    // because the round ends.
    menu->showMenu = false;
  }
}

}
