// What players see while aiming: the crosshair, the scope and the movement of the hands.
#include "engine/physics/colliders.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/storage/picture.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widgets.h"
#include "game/framework/core/app_controller.h"
#include "game/match/hud/gauges.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/aimed_hands.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_bob.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/sniper_scope.h"
#include "tests/game/account/store_test.h"

namespace {

using Type = kv_Gun::weaponType;

// Builds a player with a camera, a gun manager and one gun. Their own updates are switched off, so
// values such as the spread or the pace stay as a test sets them, and only the parts under test
// react to them. The fixture of the store is needed because the current gun comes from the loadout
// of a player who has signed in.
class AimTest : public StoreTest {
 protected:
  AimTest() {
    SignIn();
    Load();
    // While the avatar is inactive, none of its components start, so they can be added and
    // switched off one after another.
    avatar.SetActive(false);
    player = &avatar.Add<kv_PlayerMovement>();
    player->SetEnabled(false);
    SceneObject& eyes = avatar.AddChild("Eyes");
    eyes.tag = "MainCamera";
    AppController::Instance()->SetPlayerCamera(&eyes.Add<Camera>());
    guns = &eyes.Add<kv_GunManager>();
    guns->SetEnabled(false);
    guns->gunActivated = true;
    gun = &eyes.AddChild("Gun").Add<kv_Gun>();
    gun->SetEnabled(false);
    // The gun is stored under the ID that the loadout asks for, which makes it the current one.
    guns->allGuns.Set(guns->CurrentGunID(), gun);
    avatar.SetActive(true);
    kv_GameManager::isAlive = true;
  }
  // The flag is static and would otherwise stay set for the tests that follow.
  ~AimTest() override { kv_GameManager::isAlive = false; }

  // Connects the parts from the inside outwards: the view draws, the controller moves it, and
  // kv_Crosshair drives the controller. The match object is inactive until _crossRoot is set, and
  // the frame at the end lets everything start before the test goes on.
  void AddCrosshair() {
    SceneObject& screen = Create("Screen");
    screen.Add<Canvas>();
    SceneObject& widget = screen.AddChild("CrossHair");
    view = &widget.Add<CrossHairView>();
    view->rhombus = &widget.AddChild("Rhombus").Add<Image>();
    view->_loo = &widget.AddChild("Ring").Add<Image>();
    auto& controller = widget.Add<CrossHairController>();
    controller.SetView(*view);
    SceneObject& root = Create("GameManager");
    root.SetActive(false);
    root.Add<kv_GameManager>().OurPlayer = &avatar;
    cross = &root.Add<kv_Crosshair>();
    cross->_crossRoot = &controller;
    root.SetActive(true);
    PlayFrame();
  }

  SceneObject& avatar = Create("Ann");
  Ref<kv_PlayerMovement> player;
  Ref<kv_GunManager> guns;
  Ref<kv_Gun> gun;
  Ref<kv_Crosshair> cross;
  Ref<CrossHairView> view;
};

TEST_F(AimTest, TheCrosshairShowsTheSpread) {
  AddCrosshair();
  cross->movementScale = 0.4f;
  gun->baseSpread = 1;
  gun->maxSpread = 4;
  struct Case {
    float spread, pace;
    bool wall;
    float width, redness, ring, alpha;
  };
  // The width is 12 units for each unit of spread while standing, so 2.5 gives 30. At a pace of 4,
  // the spread of 4 gives 108 instead of 48, and the ring fades to 0.4. The redness is the
  // position between baseSpread and maxSpread: (2.5 - 1) / (4 - 1) = 0.5. In front of a wall, the
  // crosshair and its ring disappear.
  for (const Case& one : {Case{1, 0, false, 12, 0, 1, 1}, Case{2.5f, 0, false, 30, 0.5f, 1, 1},
                          Case{4, 4, false, 108, 1, 0.4f, 1}, Case{1, 0, true, 12, 0, 0, 0}}) {
    gun->spread = one.spread;
    gun->inFrontOfTheWall = one.wall;
    player->velMagnitude = one.pace;
    PlayFrame();
    EXPECT_FLOAT_EQ(view->Spread, one.width);
    EXPECT_FLOAT_EQ(view->Redness, one.redness);
    EXPECT_FLOAT_EQ(view->LooAlpha, one.ring);
    EXPECT_EQ(view->Alpha, one.alpha);
  }
  // Now baseSpread equals maxSpread, as for a gun whose spread never grows. Dividing by their
  // difference would be a division by zero, so the redness has to be 0.
  gun->baseSpread = 4;
  PlayFrame();
  EXPECT_EQ(view->Redness, 0);
}

TEST_F(AimTest, TheCrosshairIsHiddenWithItsGun) {
  AddCrosshair();
  const auto isSeen = [&](Type type) {
    gun->typeOfGun = type;
    PlayFrame();
    return view->Owner().Active();
  };
  EXPECT_TRUE(isSeen(Type::Sniper));
  EXPECT_FALSE(isSeen(Type::Knife));
  EXPECT_TRUE(isSeen(Type::Launcher)) << "a staff";
  PlayerSettingsData::LoadoutData& loadout = *guns->CurrentLoadout();
  // Puts the ID of the current gun into the grenade's slot, so that the gun in hand counts as the
  // grenade. The old ID is put back below, or the crosshair would stay hidden for this reason in
  // the next checks too.
  const int grenade = std::exchange(loadout.Grenade, guns->CurrentGunID());
  EXPECT_FALSE(isSeen(Type::Launcher)) << "the crosshair must be hidden while a grenade is held";
  loadout.Grenade = grenade;
  // Hiding lasts until ShowAim is called, even if the type of the gun changes in between.
  cross->HideAim();
  EXPECT_FALSE(isSeen(Type::Pistol));
  cross->ShowAim();
  EXPECT_TRUE(isSeen(Type::Pistol));
}

TEST_F(AimTest, AutoAimFollowsATargetNearTheMiddle) {
  AddCrosshair();
  InputSettings& choices = AppController::Instance()->Model()->InputSettings();
  choices.SetIsTournament(false);
  choices.SetAutoAim(true);
  SceneObject& body = Create("Bob");
  // The target is the head, but the component that makes it vulnerable belongs to the body above
  // it. It is disabled because only its presence matters here.
  body.Add<kv_PlayerDamageManager>().SetEnabled(false);
  SceneObject& head = body.AddChild("Head");
  // Size of a unit at a distance of 1 m.
  const float unit = std::tan(30 * kPi / 180) / (Screen::Size().y / 2);
  // Sets the target again each time, because the crosshair drops one that it can't follow. The
  // expected place is the target's projection: x = 79 * unit * 10 at z = 10 is 79 units from the
  // middle. Without a target, the crosshair must stand at 0.
  const auto follows = [&](Vec3 place) {
    cross->SetTarget(&head);
    cross->isHumanoid = true;
    head.SetPosition(place);
    PlayFrame();
    EXPECT_NEAR(PlaceOf(view->Owner()).position.x, cross->Target() ? place.x / (unit * place.z) : 0, 0.1f);
    return cross->Target() != nullptr;
  };
  // The limit lies between 79 and 81 units from the middle.
  EXPECT_TRUE(follows({79 * unit * 10, 0, 10}));
  EXPECT_FALSE(follows({81 * unit * 10, 0, 10}));
  EXPECT_FALSE(follows({0, 0, -10})) << "the crosshair must not follow somebody behind the player";
  EXPECT_TRUE(follows({79 * unit * 10, 0, 10}));
  choices.SetAutoAim(false);
  PlayFrame();
  EXPECT_EQ(PlaceOf(view->Owner()).position.x, 0)
      << "without automatic aiming, the crosshair must return to the middle";
  choices.SetAutoAim(true);
  Destroy(body.Get<kv_PlayerDamageManager>());
  // This frame lets the removal take effect before the target is set again.
  PlayFrame();
  EXPECT_FALSE(follows({0, 0, 10})) << "the crosshair must not follow things that can't be hurt";
}

TEST_F(AimTest, TheCrosshairStaysOnItsTargetWhileTheViewTurns) {
  // Turns the camera twice in each frame, once early and once late, so that the order in which the
  // crosshair is placed matters.
  struct Turning : Component {
    void EachFrame() override { Owner().Turn({0, 1, 0}); }
    void AfterFrame() override { Owner().Turn({0, 0.5f, 0}); }  // like the view after a landing
  };
  AddCrosshair();
  InputSettings& choices = AppController::Instance()->Model()->InputSettings();
  choices.SetIsTournament(false);
  choices.SetAutoAim(true);
  SceneObject& crate = Create("Crate");
  crate.SetPosition({0, 0, 10});
  // Unlike in the test above, isHumanoid isn't set, so the crate is followed although it has no
  // kv_PlayerDamageManager.
  cross->SetTarget(&crate);
  const Camera& eyes = *AppController::Instance()->PlayerCamera();
  eyes.Owner().Add<Turning>();
  for (int i = 0; i < 3; ++i) {
    PlayFrame();
    // Compares with the view at the end of the frame. A crosshair placed before the late turn
    // would be half a degree behind, which is about 8 units with the 60 degree view, far more than
    // the tolerance.
    EXPECT_NEAR(ScreenRectOf(view->Owner()).Centre().x, eyes.ToScreen(crate.Position()).x, 0.1f);
  }
}

TEST_F(AimTest, TheScopeFadesInAndShowsTheDistance) {
  SceneObject& wall = Create("Wall");
  // The wall is 2 m thick, so its front is at 13.4 - 1 = 12.4 m, which is shown as 12.
  wall.SetPosition({0, 0, 13.4f});
  wall.Add<BoxCollider>().size = {4, 4, 2};
  SceneObject& object = gun->Owner();
  object.SetActive(false);
  auto& picture = Create("Screen").Add<Canvas>().Child<Image>("Picture");
  auto& group = picture.With<CanvasGroup>();
  auto& text = picture.Child<Text>("Range");
  auto& scope = object.Add<kv_SniperScope>();
  scope.Scope = std::make_shared<Sprite>(nullptr);
  scope.ScopeImage = &picture;
  scope.OnScopeDisable = {&object.AddChild("Barrel")};
  object.SetActive(true);
  // Starts the fade from a known value, whatever the scope did when it was activated.
  group.opacity = 0;

  gun->isAmed = true;
  // Six frames are too short for the whole fade. The value fits a step of a fifth of the remaining
  // way in each frame: 1 - 0.8^6 = 0.74.
  for (int i = 0; i < 6; ++i) Frame::Run(1 / 60.0f);
  EXPECT_NEAR(group.opacity, 0.74f, 0.01f);
  EXPECT_EQ(text.text, "12<size=10>m</size>");
  EXPECT_FALSE(scope.OnScopeDisable[0]->Active());
  gun->isAmed = false;
  Play(1);
  EXPECT_NEAR(group.opacity, 0, 0.01f);
  EXPECT_TRUE(scope.OnScopeDisable[0]->Active());
}

TEST_F(AimTest, HandsSwayMoreWhileRunning) {
  SceneObject& hands = avatar.AddChild("Hands");
  hands.Add<kv_GunBob>();
  // Returns the largest distance of the hands from the middle at this pace. The first three
  // seconds aren't measured, so that the sway of the previous pace has died away.
  const auto widest = [&](float pace, bool grounded) {
    player->velMagnitude = pace;
    player->grounded = grounded;
    Play(3);
    float aside = 0;
    for (int i = 0; i < 200; ++i) {
      PlayFrame();
      aside = std::max(aside, std::abs(hands.LocalPosition().x));
    }
    return aside;
  };
  const float still = widest(0, true), running = widest(0.5f * 3.2f, true);
  EXPECT_GT(still, 0.001f);
  EXPECT_GT(running, 2 * still);
  EXPECT_LT(widest(5, false), 0.001f) << "the hands must not sway in the air";
}

TEST_F(AimTest, HandsSwayEvenlyAndNotWhileAiming) {
  // AimedHands moves the outer object and kv_GunBob the inner one. The test looks at the world
  // position of the inner one, which contains both movements.
  SceneObject &raised = avatar.AddChild("Raised"), &hands = raised.AddChild("Hands");
  auto& aimed = raised.Add<AimedHands>();
  aimed.guns = guns;
  aimed.view = Camera::Main();
  guns->animatorContainer = &hands;
  hands.Add<kv_GunBob>().walkBobbingSpeed = 0.025f;
  player->velMagnitude = 5;
  player->grounded = true;
  Play(3);
  float last = 0;
  for (int i = 0; i < 60; ++i) {
    const Vec3 place = hands.Position();
    Frame::Run(1 / 60.0f);
    const float way = Distance(hands.Position(), place);
    // The first frame has nothing to be compared with. After that, a step may differ from the
    // previous one by half at most: after 4 mm, 2 to 6 mm are allowed, so a jerk or a stop is
    // noticed.
    if (i > 0) {
      EXPECT_NEAR(way, last, 0.5f * last) << "frame " << i;
    }
    last = way;
  }

  gun->isAmed = true;
  // Gives the hands time to reach the aiming position. From then on they must stay within 4 mm of
  // it although the player is still running.
  Play(3);
  for (int i = 0; i < 60; ++i) {
    Frame::Run(1 / 60.0f);
    EXPECT_LT(Distance(hands.Position(), gun->AimPosition), 0.004f) << "frame " << i;
  }
}

}
