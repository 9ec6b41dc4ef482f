/*
 * Drives a real gun through whole frames and judges it by what it launches and by its public
 * counters. The fixture gives a local player a camera at eye height and one template that stands
 * for both bullets and grenades. Each copy of that template adds to a counter and to a sum of
 * spreads. A test adds a gun, changes its values, presses touch buttons and runs frames. It then
 * compares shots, magazines, spread or marks on walls with figures that follow from the chosen
 * rates and times.
 */
#include "game/match/weapons/gun.h"

#include "engine/animation/animator.h"
#include "engine/base/random.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"
#include "engine/pools/pool.h"
#include "engine/scene/frame.h"
#include "engine/scene/template.h"
#include "game/account/character/customization.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match/player/player_movement.h"
#include "game/match/player/player_sync.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun_manager.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"
#include "tests/game/account/store_test.h"
#include "tests/support/blocks.h"

namespace {

using Type = kv_Gun::weaponType;
constexpr Vec3 kEyes{0, 1.6f, 0};

// A player with a gun, who looks along the z axis.
class GunTest : public StoreTest {
 protected:
  GunTest() {
    Rooms::SetOffline(true);
    Rooms::Create("yard", {});
    // Disables automatic aiming and firing.
    AppController::Instance()->Model()->InputSettings().SetIsTournament(true);
    avatar.Add<NetworkView>().SetId(7);
    avatar.Add<kv_PlayerMovement>().SetEnabled(false);
    SceneObject& eyes = avatar.AddChild("Eyes");
    eyes.SetPosition(kEyes);
    AppController::Instance()->SetPlayerCamera(&eyes.Add<Camera>());
    // The callback runs when a shot creates its projectile and reads the spread which the gun has
    // at that moment. It goes through held, so this must point at the firing gun before the first
    // shot. Dividing scatter by launched gives the mean spread per projectile.
    flying = Template::Register("test/flying", [this](SceneObject&) {
      ++launched;
      scatter += held->spread;
    });
  }

  kv_Gun& AddGun(Type type, bool ofBot = false) {
    SceneObject& object = avatar.AddChild("Gun");
    // The object is switched off while the gun is put together, so that the gun becomes active
    // with its muzzle, type and owner already set. Tests that change more fields do it afterwards,
    // before they run the first frame.
    object.SetActive(false);
    auto& made = object.Add<kv_Gun>();
    SceneObject& muzzle = object.AddChild("Muzzle");
    muzzle.SetPosition(kEyes + Vec3{0.2f, -0.2f, 0.5f});
    made.muzzlePoint = &muzzle;
    made.typeOfGun = type;
    made.bullet = made.grenade = flying;
    made.isAIGun = ofBot;
    made.localPlayer = !ofBot;
    made.infinite = true;
    made.bulletsPerClip = made.bulletsLeft = 1000;
    made.DelayFire = 0.05f;
    made.lagBetweenShots = 0.05f;
    made.pelletsPerShot = 3;
    held = &made;
    object.SetActive(true);
    return made;
  }
  // A pressed button stays down over all following frames and for guns added later, until it is
  // released here.
  static void Hold(const char* button, bool down = true) {
    TouchInput& touch = CrossPlatformInputManager::Touch();
    down ? touch.Press(button) : touch.Release(button);
  }
  // Runs a rounded number of whole frames, so the time played can differ slightly from the time
  // asked for: 0.25 s at 30 frames per second is 7.5 frames, which become 8.
  static void PlayAt(int framesPerSecond, float seconds) {
    for (int i = 0; i < RoundToInt(seconds * static_cast<float>(framesPerSecond)); ++i)
      Frame::Run(1 / static_cast<float>(framesPerSecond));
  }

  SceneObject& avatar = Create("Ann");
  std::shared_ptr<Template> flying;
  Ref<kv_Gun> held;
  int launched = 0;   // number of bullets and grenades
  float scatter = 0;  // total scatter of all shots
};

TEST_F(GunTest, TakesItsValuesFromTheCatalogue) {
  GunInitSettings info;
  info.GunID = 7;
  info.Damage = 90;
  info.MinDamage = 30;
  info.BulletsPerClip = 8;
  info.Clips = 4;
  info.FireRate = 0.5f;
  info.Tournament.Damage = 60;
  info.Tournament.FireRate = 0;
  info.Upgrade.resize(3);
  info.Upgrade[0].Damage = 3;
  info.Upgrade[2].Damage = 9;
  struct Case {
    Type type;
    int level;
    double trial;
    bool tournament;
    float damage;
    int shownLevel;
  };
  // Level 1 takes the first upgrade, 90 + 3 = 93. The trial takes the last of the three instead,
  // 90 + 9 = 99, and shows level 3. Level 9 has no upgrade record, so the damage stays at 90
  // although the level is kept. Tournaments ignore upgrades and use their own 60. A shotgun shares
  // the damage among its three pellets: 93 / 3 = 31.
  for (const Case& one : {Case{Type::Sniper, 0, 0, false, 90, 0}, Case{Type::Sniper, 1, 0, false, 93, 1},
                          Case{Type::Sniper, 1, 5, false, 99, 3}, Case{Type::Sniper, 9, 0, false, 90, 9},
                          Case{Type::Sniper, 1, 0, true, 60, 0}, Case{Type::Shotgun, 1, 0, false, 31, 1}}) {
    kv_Gun& gun = AddGun(one.type);
    gun.GunID = 7;
    gun.reloadTime = 2;
    WeaponState state;
    state.UpgradeLevel = one.level;
    state.TrialTimestamp = one.trial;
    ASSERT_TRUE(gun.SetUp(info, state, {}, one.tournament));
    EXPECT_FLOAT_EQ(gun.damage, one.damage);
    EXPECT_EQ(gun.upgradeLevel, one.shownLevel);
    EXPECT_EQ(gun.bulletsLeft, 8);
    EXPECT_EQ(gun.clipsLeft, 4);
    EXPECT_EQ(gun.reloadTime, 2);  // the default, because the record has none
    // The tournament's rate of 0 is a real value and replaces 0.5, whereas a missing reload time
    // leaves the gun's own one alone.
    EXPECT_EQ(gun.fireRate, one.tournament ? 0 : 0.5f);
    // Setting up the same gun again fills the magazine but doesn't hand out new clips, so a
    // repeated call can't be used to gain ammunition.
    gun.bulletsLeft = gun.clipsLeft = 1;
    gun.SetUp(info, state, {}, one.tournament);
    EXPECT_EQ(gun.bulletsLeft, 8);
    EXPECT_EQ(gun.clipsLeft, 1);
  }
  kv_Gun& blade = AddGun(Type::Knife);
  blade.damage = 5;
  EXPECT_FALSE(blade.SetUp(info, {}, {}, false));  // the record belongs to another gun
  EXPECT_EQ(blade.damage, 5);
  blade.GunID = 7;
  // A magazine holds at least one round, so -1 becomes 1, for the size as well as for the rounds
  // loaded.
  info.BulletsPerClip = -1;
  blade.SetUp(info, {}, {}, false);
  EXPECT_EQ(blade.bulletsPerClip, 1);
  EXPECT_EQ(blade.bulletsLeft, 1);
}

TEST_F(GunTest, ShowsThePlayersSkinAndItsChanges) {
  for (const std::string name : {"arctic", "ember"}) {
    CatalogItem skin;
    skin.ItemId = name;
    skin.Tags = {"Skin"};
    skin.CustomData = R"({"Prefix": "_skin_)" + name + "\"}";
    economy.items.push_back(skin);
    Resources::Add("Materials/Weapons/Sniper/m_Rifle_skin_" + name, std::make_shared<Material>());
  }
  // The items must be in the list before it is indexed, and the index must be ready before the
  // player signs in and loads.
  economy.Index();
  SignIn();
  Load();
  kv_Gun& gun = AddGun(Type::Sniper);
  gun.GunID = kOwnGun;
  auto& body = gun.Owner().AddChild("body").Add<MeshRenderer>();
  auto& rag = gun.Owner().AddChild("rag").Add<MeshRenderer>();  // isn't a part of the gun
  gun.R_GunBody = &body.Owner();
  const auto bare = std::make_shared<Material>();
  bare->SetPath("Materials/m_Rifle");
  body.SetMaterial(bare);
  rag.SetMaterial(bare);
  // The skin's material is looked up by the original name plus the prefix, m_Rifle + _skin_arctic.
  // The name of the renderer's own copy would lead to no resource.
  body.OwnMaterial();  // this copy of the material has another name

  // Puts a skin on the profile's weapon, announces the change as the game does, and returns the
  // name of the material that the body shows afterwards.
  const auto worn = [&](const std::string& skin) {
    Profile()->WeaponOf(kOwnGun)->SkinUid = skin;
    Customization::OnSkinChanged.Raise();
    return body.SharedMaterial()->Name();
  };
  EXPECT_EQ(worn("arctic"), "m_Rifle_skin_arctic");
  // The second skin replaces the first. If the prefix were added to the current name, the result
  // would be m_Rifle_skin_arctic_skin_ember.
  EXPECT_EQ(worn("ember"), "m_Rifle_skin_ember");
  EXPECT_EQ(gun.skinPrefix, "_skin_ember");
  // A skin that isn't in the catalogue leaves the last one on the gun.
  EXPECT_EQ(worn("unknown"), "m_Rifle_skin_ember");
  EXPECT_EQ(rag.SharedMaterial(), bare);
}

TEST_F(GunTest, AnimationsDependOnTheCharacter) {
  // Makes a controller whose only state plays a clip of the given length. The length then tells
  // which controller the gun has used, since the melee speed is derived from it.
  const auto clips = [](const std::string& name, float length) {
    const auto blow = std::make_shared<AnimationClip>();
    blow->length = length;
    Resources::Add("test/" + name + "/2_loop", blow);
    return AnimatorController::FromJson(Json::parse(R"({ "layers": [ { "name": "Body", "start": "Blow",
        "states": { "Blow": { "clip": "2_loop" } } } ] })"),
                                        "test/" + name + "/moves");
  };
  auto& manager = avatar.Add<kv_GunManager>();
  // The manager only serves as the link from the gun to the player's look here, so it doesn't need
  // to run.
  manager.SetEnabled(false);
  auto& looks = avatar.Add<Customization>();
  manager.customization = &looks;
  kv_Gun& blade = AddGun(Type::Knife);
  blade.meleeTypeID = 2;
  blade.fireRate = 0.5f;
  blade.animController = clips("man", 1);
  blade.animControllerFemale = clips("woman", 2);
  blade.animControllers = {{clips("giant", 3), clips("shown", 4), nullptr, nullptr}};

  const auto set = std::make_shared<CustomizationSet>();
  EXPECT_EQ(blade.AnimController(true), blade.animController);  // the player has no look yet
  looks.Sets.Set(looks.CurrentSetName(), set);
  struct Case {
    bool isFemale;
    int group;
    kv_Gun::Override played;
    float meleeSpeed;
  };
  // The melee speed is the clip's length divided by the fire rate, so that a blow lasts exactly as
  // long as the pause between two blows: 1 / 0.5 = 2, 2 / 0.5 = 4 and 3 / 0.5 = 6. Group 0 takes
  // precedence over the gender. Group -1 means none, and group 1 lies beyond the list of one, so
  // both fall back to the controller for the gender.
  for (const Case& one :
       {Case{false, -1, blade.animController, 2}, Case{true, -1, blade.animControllerFemale, 4},
        Case{false, 0, blade.animControllers[0].animController, 6},
        Case{false, 1, blade.animController, 2}}) {
    set->IsFemaleGender = one.isFemale;
    set->AnimControllerGroup = one.group;
    EXPECT_EQ(blade.AnimController(false), one.played);
    EXPECT_TRUE(blade.CalcMeleeSpeed());
    EXPECT_EQ(blade.meleeSpeed, one.meleeSpeed);
  }
  set->AnimControllerGroup = 0;
  EXPECT_EQ(blade.AnimController(true), blade.animControllers[0].animControllerPreviewUI);
  // The controllers have a clip for melee type 2 but none for type 3, so there is no length to
  // calculate a speed from.
  blade.meleeTypeID = 3;
  EXPECT_FALSE(blade.CalcMeleeSpeed());
}

struct Held {
  Type type;
  float fireRate;
  int perShot;  // number of bullets or grenades per shot
};
void PrintTo(const Held& held, std::ostream* out) {
  *out << EnumName(held.type);
}
// Runs the same test once for each type of weapon, because they fire along different paths: single
// bullets, pellets, bursts, grenades and blows.
class HeldFire : public GunTest, public testing::WithParamInterface<Held> {};
INSTANTIATE_TEST_SUITE_P(GunTest, HeldFire,
                         testing::Values(Held{Type::Machinegun, 0.08f, 1}, Held{Type::Pistol, 0.13f, 1},
                                         Held{Type::Sniper, 1.05f, 1}, Held{Type::Shotgun, 0.65f, 3},
                                         Held{Type::Burst, 0.35f, 3}, Held{Type::Launcher, 0.9f, 1},
                                         Held{Type::Knife, 0.7f, 3}),
                         [](const auto& held) { return std::string(EnumName(held.param.type)); });

TEST_P(HeldFire, RateAndSpreadDontDependOnTheFrameRate) {
  const auto [type, fireRate, perShot] = GetParam();
  kv_Gun& gun = AddGun(type);
  gun.fireRate = fireRate;
  std::vector<float> scatters;
  for (const int rate : {30, 60, 144}) {
    // The pause lets the spread from the previous rate settle, so that each round starts from the
    // same state.
    PlayAt(rate, 2);
    launched = 0;
    scatter = 0;
    Hold("Attack");
    PlayAt(rate, 10);
    Hold("Attack", false);
    const int shots = launched / perShot;
    // A machinegun is due 10 / 0.08 = 125 times. At 30 frames per second its interval is 2.4
    // frames. If each shot waited for a whole frame and the rest were dropped, it would fire every
    // third frame and only 100 times. The tolerance allows for one shot at the ends of the period.
    EXPECT_NEAR(shots, 10 / fireRate, 1.01) << rate;
    scatters.push_back(scatter / static_cast<float>(launched));
    EXPECT_NEAR(scatters.back(), scatters.front(), 0.1f) << rate;
  }
}

TEST_F(GunTest, SpreadOfShortBurstsDoesntDependOnTheFrameRate) {
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.fireRate = 0.1f;
  gun.baseSpread = 0.5f;
  gun.maxSpread = 4;
  gun.spreadPerSecond = 0.3f;
  gun.decreaseSpreadPerSec = 0.15f;
  PlayAt(60, 0.1f);
  for (const int rate : {60, 20, 30, 144}) {
    launched = 0;
    scatter = 0;
    for (int burst = 0; burst < 30; ++burst) {
      // Shots fall at 0, 0.1 and 0.2 s of the 0.25 s with the trigger held, and 30 bursts of 3
      // make 90. The gap of 0.15 s is long enough for the next shot to be due at once when the
      // trigger is pulled again.
      for (const bool fires : {true, false}) {
        Hold("Attack", fires);
        PlayAt(rate, fires ? 0.25f : 0.15f);
      }
    }
    EXPECT_EQ(launched, 90) << rate;
    EXPECT_NEAR(scatter / static_cast<float>(launched), 0.8f, 0.1f) << rate;
  }
}

TEST_F(GunTest, FiresAndReloadsToTheLastRound) {
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.infinite = false;
  gun.bulletsPerClip = gun.bulletsLeft = 5;
  gun.clipsLeft = 2;
  gun.fireRate = 0.01f;
  gun.reloadTime = 1;
  Hold("Attack");
  // A frame lasts 0.1 s, so ten shots are due in it but only five rounds are loaded. The count
  // must stop at 0 and not go below it.
  PlayAt(10, 0.2f);  // several shots are due in each frame
  EXPECT_EQ(launched, 5);
  EXPECT_EQ(gun.bulletsLeft, 0);
  PlayAt(10, 0.2f);
  // This call must not start a second reload beside the one that is already waiting. Otherwise two
  // clips would be taken and clipsLeft would be 0 below.
  gun.CheckReloading();  // during the pause before automatic reloading
  Hold("Attack", false);
  PlayAt(10, 0.3f);
  EXPECT_TRUE(gun.isReloading);
  EXPECT_EQ(gun.clipsLeft, 1);
  PlayAt(10, 1);
  EXPECT_FALSE(gun.isReloading);
  EXPECT_EQ(gun.bulletsLeft, 5);
  EXPECT_EQ(gun.clipsLeft, 1);
  Hold("Attack");
  PlayAt(10, 5);
  // The five rounds loaded at first and two clips of five make 15.
  EXPECT_EQ(launched, 15);
  EXPECT_EQ(gun.bulletsLeft, 0);
  EXPECT_EQ(gun.clipsLeft, 0);
  EXPECT_TRUE(gun.CanFire);

  // The trigger is still held from before. New clips alone must be enough to start the reload,
  // without another press.
  kv_EventHandler::OnAmmo(30);
  EXPECT_EQ(gun.clipsLeft, gun.maxNumberOfClips);
  PlayAt(10, 2);
  EXPECT_GT(launched, 15) << "holding the trigger must reload the gun when there is ammunition again";
}

TEST_F(GunTest, ARateOfZeroFiresOncePerFrame) {
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.fireRate = 0;
  Hold("Attack");
  // These are 50 * 0.2 = 10 frames. With an interval of 0, any number of shots would be due, so
  // the frame itself has to be the limit.
  PlayAt(50, 0.2f);
  EXPECT_EQ(launched, 10);
}

// Random numbers are drawn whether or not a shell is visible, so that the camera doesn't affect the match.
TEST_F(GunTest, ShellsAreOnlyCreatedNearTheCamera) {
  Pools::Create("EjectedShells");
  Camera& camera = *AppController::Instance()->PlayerCamera();
  camera.Owner().tag = "MainCamera";
  int shells = 0;
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.fireRate = 0;  // one shot per frame
  gun.shell = Template::Register("test/shell", [&shells](SceneObject& root) {
    root.Add<RigidBody>();
    ++shells;
  });
  gun.ejectPoint = &gun.Owner().AddChild("Eject");
  struct Case {
    float away, fieldOfView;
    int shells;
  };
  std::vector<float> next;
  Hold("Attack");
  // Distance alone doesn't decide. At 60 m a shell is left out with a field of view of 60 degrees
  // but created with 14, as a narrow view magnifies it.
  for (const Case& one : {Case{1, 60, 1}, Case{60, 60, 0}, Case{60, 14, 1}}) {
    gun.ejectPoint->SetPosition({0, 0, one.away});
    camera.fieldOfView = one.fieldOfView;
    shells = 0;
    // Every case starts from the same seed, so the number drawn after the frame is equal only if
    // the frame has used equally many random numbers.
    Random::Seed(1);
    PlayFrame();
    EXPECT_EQ(shells, one.shells) << one.away << ' ' << one.fieldOfView;
    next.push_back(Random::Shared().Share());
  }
  EXPECT_EQ(next, std::vector(3, next.front()));
}

TEST_F(GunTest, RunningPlayersDontCatchUpWithTheirShells) {
  constexpr float kRunning = 10;  // metres per second
  Pools::Create("EjectedShells");
  AppController::Instance()->PlayerCamera()->Owner().tag = "MainCamera";
  PlayFrame();
  // Moving by one frame's share makes the player's speed 10 to the left and 10 ahead. The shell
  // has to outrun the forward part but must take over hardly any of the sideways part.
  avatar.Add<CharacterMover>().Move(Vec3{-kRunning, 0, kRunning} * Time::FrameTime());
  Ref<RigidBody> shell;
  AddGun(Type::Machinegun).shell =
      Template::Register("test/shell", [&shell](SceneObject& root) { shell = &root.Add<RigidBody>(); });
  Hold("Attack");
  PlayFrame();
  ASSERT_TRUE(shell);
  EXPECT_GT(shell->Velocity().z, kRunning);
  EXPECT_GT(shell->Velocity().x, -1) << "it would cross the view when the player stops";
}

TEST_F(GunTest, ABurstIsFiredCompletely) {
  kv_Gun& gun = AddGun(Type::Burst);
  gun.infinite = false;
  gun.clipsLeft = 1;
  gun.bulletsLeft = 2;
  Hold("Attack");
  PlayFrame();
  Hold("Attack", false);
  // The two remaining bullets of the burst follow at intervals of 0.05 s, after the trigger has
  // been released.
  Play(0.15f);
  EXPECT_EQ(launched, 3);
  // A burst that has begun isn't cut short by the magazine, so 2 - 3 = -1. Reloading then sets the
  // full size and doesn't add to the negative count.
  EXPECT_EQ(gun.bulletsLeft, -1);
  Play(2);
  EXPECT_EQ(gun.bulletsLeft, gun.bulletsPerClip);
}

// A gun can fire when it is drawn again, no matter what it was doing when it was put away.
TEST_F(GunTest, FiresAgainAfterItWasPutAway) {
  for (const Type type : {Type::Burst, Type::Launcher, Type::Machinegun}) {
    for (const bool hidden : {false, true}) {
      kv_Gun& gun = AddGun(type);
      gun.bulletsLeft = 5;
      Hold("Attack");
      // After this one frame, the burst still has bullets to come and the launcher's shot is under
      // way. The machinegun is put into a reload instead. Each of these states is interrupted by
      // putting the gun away.
      PlayFrame();
      if (type == Type::Machinegun) gun.reload(false, 0);
      // A gun can be put away by switching off its object or by DisableWeapon, and each way has
      // its own counterpart for drawing it. The trigger is held all the while.
      hidden ? gun.Owner().SetActive(false) : gun.DisableWeapon(DoubleGunHelper::Hand::Unknow, true);
      Play(2);
      launched = 0;
      hidden ? gun.Owner().SetActive(true) : gun.EnableWeapon(DoubleGunHelper::Hand::Unknow);
      Play(0.3f);
      EXPECT_GT(launched, 0) << EnumName(type) << hidden;
      Hold("Attack", false);
      DestroyNow(&gun.Owner());
    }
  }
}

TEST_F(GunTest, ShotgunsAreLoadedShellByShell) {
  kv_Gun& gun = AddGun(Type::Shotgun);
  const auto moves = Resources::Load<AnimatorController>("Animators/Figure");
  auto& hands = avatar.AddChild("Figure").Add<Animator>();
  hands.SetController(moves);
  gun.animController = moves;
  gun.Animat = &hands;
  gun.infinite = false;
  gun.clipsLeft = 2;
  gun.bulletsPerClip = 8;
  gun.bulletsLeft = 2;
  gun.reloadTime = 4;  // for a whole magazine
  gun.reload(false, 0);
  std::vector<int> seen;
  for (float time = 0; gun.isReloading && time < 10; time += 0.02f) {
    PlayFrame();
    // Notes each new count once, so a reload that added several shells in one frame would leave a
    // gap in the list.
    if (seen.empty() || seen.back() != gun.bulletsLeft) seen.push_back(gun.bulletsLeft);
    if (gun.bulletsLeft == 5 && gun.clipsLeft == 1) break;
  }
  EXPECT_THAT(seen, testing::ElementsAre(2, 3, 4, 5));
  gun.StopReloading();  // the loaded shells stay in the gun, but the clip is used up
  // Long enough for more shells to go in if the reload were still running. The animator must also
  // be back at normal speed afterwards.
  Play(3);
  EXPECT_EQ(gun.bulletsLeft, 5);
  EXPECT_EQ(gun.clipsLeft, 1);
  EXPECT_EQ(hands.speed, 1);

  // Three shells are missing this time, and a whole clip is used up for them too.
  gun.reload(false, 0);
  Play(5);
  EXPECT_EQ(gun.bulletsLeft, 8);
  EXPECT_EQ(gun.clipsLeft, 0);
  EXPECT_FALSE(gun.isReloading);
}

TEST_F(GunTest, EachShotByABotIsVisible) {
  kv_Gun& gun = AddGun(Type::Machinegun, true);
  for (int i = 0; i < 100; ++i) {
    gun.AIInputUpdate();
    PlayFrame();
  }
  EXPECT_GT(launched, 0);
  // Every round taken from the magazine must have launched a bullet. The infinite supply doesn't
  // keep bulletsLeft from counting down.
  EXPECT_EQ(gun.bulletsLeft, 1000 - launched);
}

TEST_F(GunTest, AutomaticFireNeedsAnEnemy) {
  SceneObject& match = Create("Match");
  match.Add<kv_GameManager>();
  const auto& crosshair = match.Add<kv_Crosshair>();
  InputSettings& choices = AppController::Instance()->Model()->InputSettings();
  choices.SetIsTournament(false);
  SceneObject& bob = Create("Bob");
  bob.Add<NetworkView>().SetId(8);
  auto& sync = bob.Add<kv_PlayerSync>();
  sync.SetEnabled(false);
  SceneObject& arm = bob.AddChild("Arm");
  arm.tag = "BodyPart";
  arm.Add<BoxCollider>();
  arm.SetPosition(kEyes + kForward * 10.0f);
  AddGun(Type::Machinegun);

  struct Sides {
    std::string own, other;
    bool areFoes;
  };
  // No button is pressed in this test, so any shot comes from automatic fire. Equal teams mean
  // friends, except for "All", where everyone plays for himself.
  for (const Sides& one : {Sides{"Delta", "Delta", false}, {"Delta", "Recon", true}, {"All", "All", true}}) {
    Rooms::LocalPlayer()->SetProperties({{"Team", one.own}});
    sync.RemoteTeam = one.other;
    launched = 0;
    Play(0.6f);
    EXPECT_EQ(launched > 0, one.areFoes) << one.own << " and " << one.other;
    EXPECT_EQ(crosshair.Target() == &arm, one.areFoes);
  }
}

TEST_F(GunTest, ANearWallBlocksGunsAndGrenades) {
  kv_Gun& rifle = AddGun(Type::Machinegun);
  SceneObject& arm = avatar.AddChild("Arm");  // the player's own arm doesn't count
  // The arm is nearer than the muzzle, which is 0.5 m ahead, so it would count as a wall if the
  // player's own colliders weren't skipped.
  arm.SetPosition(kEyes + kForward * 0.4f);
  arm.Add<BoxCollider>().size = Vec3(0.1f);
  Hold("Attack");
  Play(0.1f);
  EXPECT_GT(launched, 0);
  AddBlock(kEyes + kForward * 0.9f, {4, 4, 0.2f});
  // Gives the gun time to notice the wall; shots until then aren't counted.
  Play(0.1f);
  launched = 0;
  Play(0.5f);
  EXPECT_EQ(launched, 0);
  EXPECT_TRUE(rifle.inFrontOfTheWall);
  rifle.Owner().SetActive(false);

  kv_Gun& launcher = AddGun(Type::Launcher);
  Ref<SceneObject> bolt;
  launcher.grenade = Template::Register("test/bolt", [&bolt](SceneObject& root) { bolt = &root; });
  Play(0.2f);
  ASSERT_TRUE(bolt);
  // The near face of the wall is at 0.9 - 0.1 = 0.8. The grenade has to appear in front of it, or
  // it would start inside or behind the wall.
  EXPECT_GT(bolt->Position().z, 0.3f);
  EXPECT_LT(bolt->Position().z, 0.8f);
}

// A bullet would stop at the first of the five walls.
TEST_F(GunTest, ARayMarksEveryWallThatItPenetrates) {
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.typeOfBullet = kv_Gun::BulletType::Raycast;
  gun.baseSpread = gun.maxSpread = 0;
  std::vector<Ref<SceneObject>> holes;
  gun.bulletHole = Template::Register("test/hole", [&](SceneObject& root) { holes.push_back(&root); });
  for (int i = 0; i < 5; ++i) AddBlock(kEyes + kForward * static_cast<float>(5 + i), {4, 4, 0.2f});
  Hold("Attack");
  PlayFrame();
  // The ray goes through the first walls and ends at the third. The near faces are 0.1 before the
  // centres, at 4.9, 5.9 and 6.9.
  ASSERT_EQ(holes.size(), 3u);
  for (int i = 0; i < 3; ++i) EXPECT_NEAR(holes[i]->Position().z, 4.9f + static_cast<float>(i), 0.01f);
  EXPECT_EQ(launched, 0);
  Play(0.6f);
  EXPECT_EQ(launched, 1);  // the next shot is a tracer instead of a ray
  EXPECT_EQ(holes.size(), 3u);
}

TEST_F(GunTest, AimedBurstsHaveHalfTheSpread) {
  kv_Gun& gun = AddGun(Type::Machinegun);
  gun.fireRate = 0.1f;
  gun.maxSpread = 4;
  gun.spreadPerSecond = 1;
  // Without any decrease between shots, the spread stays exactly at its limit and can be compared
  // for equality. Two seconds at 1 per second are enough to reach 4, and aiming must pull it down
  // to 2 even so.
  gun.decreaseSpreadPerSec = 0;
  gun.CanAim = true;
  Hold("Attack");
  for (const bool aims : {false, true}) {
    Hold("Fire2", aims);
    PlayAt(60, 2);
    EXPECT_EQ(gun.spread, aims ? 2 : 4);
  }
}

TEST_F(GunTest, AimedShotsHaveLessSpread) {
  kv_Gun& gun = AddGun(Type::Sniper);
  Play(0.1f);
  Hold("Fire2");
  Play(1);
  EXPECT_TRUE(gun.isAmed);
  EXPECT_FLOAT_EQ(gun.spread, 0.01f);
  gun.DisableWeapon(DoubleGunHelper::Hand::Unknow, true);
  // Aiming narrows the spread only for as long as it lasts. Putting the gun away while aiming must
  // leave the normal base value for the next time.
  EXPECT_EQ(gun.baseSpread, 1);
}

}
