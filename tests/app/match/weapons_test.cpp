// All 54 weapons of the catalogue, in the hands of players and bots, and as others see them.
#include "app/services.h"
#include "content/content.h"
#include "engine/animation/animator.h"
#include "engine/base/text.h"
#include "engine/picture/camera.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/storage/files.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_movement.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/grenade.h"
#include "game/match/weapons/gun_hands.h"
#include "game/match/weapons/network_gun.h"
#include "game/match/weapons/weapon_factory.h"
#include "services/backend/records/player_settings_data.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"
#include "tests/support/world_test.h"

namespace {

using Type = kv_Gun::weaponType;
constexpr int kGrenade = 3;  // the next one is in the hand immediately
constexpr int kClaws = 34;   // monsters use it, too, and their figures have their own animations

// Sets up one offline game with an avatar, a camera at its eyes and a pair of arms. A test gets a
// gun from Make, which configures it in an inactive rack, and brings it to life with Draw.
// HoldTrigger and PlayUntil then use it, and EndShots clears what it fired before the next weapon.
class WeaponsTest : public WorldTest {
 protected:
  WeaponsTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    RegisterContent();
    Rooms::SetOffline(true);
    Rooms::Create("yard", {});
    // Disables automatic aiming and firing.
    AppController::Instance()->Model()->InputSettings().SetIsTournament(true);
    avatar.Add<NetworkView>().SetId(7);
    avatar.Add<kv_PlayerMovement>().SetEnabled(false);
    SceneObject& eyes = avatar.AddChild("Eyes");
    eyes.SetPosition({0, 1.6f, 0});
    AppController::Instance()->SetPlayerCamera(&eyes.Add<Camera>());
    arms = &Show("Character_01_Local", eyes);
  }

  static SceneObject& Show(const std::string& figure, SceneObject& above) {
    // The first 12 characters name the folder: "Character_01_Local" gives
    // "Prefabs/Character/Character_01/p_Character_01_Local". A figure with a shorter or longer
    // number wouldn't be found.
    const std::string path = "Prefabs/Character/" + figure.substr(0, 12) + "/p_" + figure;
    return Instantiate(*Resources::Load<Template>(path), &above);
  }

  // Creates a gun with the values of the catalogue. It is inactive until it is drawn.
  kv_Gun& Make(const std::shared_ptr<Template>& which, const GunInitSettings& info) {
    SceneObject& rack = avatar.FindChild("Rack") ? *avatar.FindChild("Rack") : avatar.AddChild("Rack");
    // The rack is switched off before the gun is put into it, so the gun isn't active yet when
    // SetUp gives it its values.
    rack.SetActive(false);
    kv_Gun& gun = *Instantiate(*which, &rack).Get<kv_Gun>();
    EXPECT_TRUE(gun.SetUp(info, {}, arms->Get<Animator>(), false));
    return gun;
  }
  void Draw(kv_Gun& gun) {
    Animator& animator = *arms->Get<Animator>();
    animator.SetController(gun.AnimController(false));
    animator.Rebind();
    PutIntoHands(gun, GunHands::Find(*arms));
    // Only the two parts of a pair are in the hands.
    if (!gun.Owner().Active()) gun.Owner().SetParent(&avatar);
  }
  static void HoldTrigger(bool down) {
    TouchInput& touch = CrossPlatformInputManager::Touch();
    down ? touch.Press("Attack") : touch.Release("Attack");
  }
  // Plays a frame so that the destroyed objects are really gone. A leftover bullet would look like
  // a shot of the next weapon.
  static void EndShots() {
    for (const auto* shot : FindAll<kv_Grenade>()) Destroy(&shot->Owner());
    for (const auto* shot : FindAll<kv_Bullet>()) Destroy(&shot->Owner());
    PlayFrame();
  }
  // Tests the condition before each frame and once more at the end, so a change in the last frame
  // still counts. The condition is called again after it has held, so it mustn't have side
  // effects.
  template <class Condition>
  static bool PlayUntil(float seconds, Condition holds) {
    for (float time = 0; time < seconds && !holds(); time += 0.02f) PlayFrame();
    return holds();
  }
  SceneObject& avatar = Create("Ann");
  SceneObject* arms = nullptr;
  std::vector<std::shared_ptr<GunInitSettings>> catalogue = *WeaponFactory::GetGunSettings();
};

// Checks the clips that the game finds by name to calculate how long something takes.
void ExpectClips(const kv_Gun::Override& moves) {
  // This leaves only ExpectClips; the test that called it goes on with its other checks.
  ASSERT_TRUE(moves);
  // Names are compared in lower case and by their ending, so "Reloading_Idle" satisfies
  // "reloading_idle" but not "reloading".
  for (const std::string ending :
       {"fire", "reloading", "reloading_idle", "reloading_finish", "0_loop", "1_loop", "2_loop", "3_loop"}) {
    const auto& clips = moves->Clips();
    const auto found = std::find_if(clips.begin(), clips.end(), [&](const auto& clip) {
      return ToLower(clip->Name()).ends_with(ending);
    });
    EXPECT_TRUE(found != clips.end() && (*found)->length > 0) << ending;
  }
}

// Returns how far the barrel reaches. Flashes and tracers start at the muzzle, which must be there.
float FrontOf(const SceneObject& gun) {
  // Takes the largest z of the meshes of the direct children. Parts without a mesh are skipped,
  // and without any mesh the result is 0.
  float front = 0;
  for (const SceneObject* part : gun.Children()) {
    if (const auto* shape = part->Get<MeshRenderer>()) front = std::max(front, shape->mesh->Extent().Max().z);
  }
  return front;
}

TEST_F(WeaponsTest, EachWeaponCanBeDrawnFiredAndReloaded) {
  // Without this, an empty catalogue would pass, as the loop below would check nothing.
  EXPECT_FALSE(catalogue.empty());
  for (const auto& info : catalogue) {
    SCOPED_TRACE(info->GunName);
    kv_Gun& gun = Make(WeaponFactory::GetGun(info->GunID), *info);
    ExpectClips(gun.AnimController(false));
    EXPECT_TRUE(gun.GetFireSound());
    EXPECT_TRUE(gun.muzzlePoint && gun.R_GunBody);
    EXPECT_EQ(gun.CalcMeleeSpeed(), gun.Is(Type::Knife));
    // Blades and the grenade have no barrel whose end could be compared with the muzzle.
    if (!gun.Is(Type::Knife) && gun.GunID != kGrenade) {
      EXPECT_NEAR(gun.muzzlePoint->LocalPosition().z, FrontOf(*gun.muzzlePoint->Parent()), 0.02f);
    }
    Draw(gun);
    PlayFrame();
    ASSERT_TRUE(gun.Ready());

    // The bullets of a strike disappear within the same frame.
    const auto isShot = [&] {
      // A strike is recognised by its effect on the next fire time, which then lies in the future.
      return gun.Is(Type::Knife) ? gun.nextFireTime > Time::Now() : Find<kv_Bullet>() || Find<kv_Grenade>();
    };
    HoldTrigger(true);
    // Some weapons fire only after a delay. One without a delay has 0.1 seconds, about five
    // frames.
    EXPECT_TRUE(PlayUntil(gun.DelayFire + 0.1f, isShot));
    HoldTrigger(false);
    if (!gun.Is(Type::Knife)) {
      Play(0.3f);  // until a burst has ended, and automatic reloading is complete
      EXPECT_TRUE(gun.bulletsLeft < gun.bulletsPerClip || gun.GunID == kGrenade);
      gun.reload(false, 0);
      // A full magazine alone doesn't prove that the reload has ended, so both are required.
      EXPECT_TRUE(PlayUntil(gun.reloadTime + 2,
                            [&] { return gun.bulletsLeft == gun.bulletsPerClip && !gun.isReloading; }));
    }
    // Draw has moved the pieces into the hands, so they don't disappear together with the gun's
    // own object.
    for (const Ref<SceneObject>& piece : {gun.R_GunBody, gun.L_GunBody}) Destroy(piece.Get());
    Destroy(&gun.Owner());
    EndShots();
  }
}

TEST_F(WeaponsTest, OthersSeeAndHearEachWeapon) {
  SceneObject& other = Create("Bob");
  SceneObject& figure = Show("Character_01_Network", other);
  for (const auto& info : catalogue) {
    SCOPED_TRACE(info->GunName);
    // The replica is what others see in Bob's hands. The gun made next to it supplies the values
    // that it fires with.
    auto& replica = *Instantiate(*WeaponFactory::GetNetworkGun(info->GunID), &figure).Get<kv_NetworkGun>();
    kv_Gun& gun = Make(WeaponFactory::GetAIGun(info->GunID), *info);
    EXPECT_TRUE(replica.Is(info->GunID));
    EXPECT_TRUE(replica.Is(gun.typeOfGun));
    EXPECT_TRUE(gun.isAIGun && !gun.localPlayer && gun.GetFireSound());
    if (info->GunID != kClaws) {
      ExpectClips(gun.AnimController(false));
    } else {
      EXPECT_FALSE(gun.AnimController(false));
      EXPECT_FALSE(gun.TakeSound) << "a rising monster must not sound as if it drew a gun";
    }
    // Has to come before the shots below, which use this gun.
    replica.SetGun(&gun);
    // Launchers have their own way to fire and produce a grenade. With Fire, a blade must show
    // neither a bullet nor a flash, and any other weapon both.
    if (gun.Is(Type::Launcher)) {
      replica.GrenadeFire(0, {0, 3, 0}, kNoTurn);
      EXPECT_TRUE(Find<kv_Grenade>());
    } else {
      replica.Fire(0, {0, 3, 0}, kNoTurn);
      EXPECT_EQ(Find<kv_Bullet>() != nullptr, !gun.Is(Type::Knife));
      EXPECT_EQ(replica.m_muzzleFlash && replica.m_muzzleFlash->Active(), !gun.Is(Type::Knife));
    }
    // The replica goes at once, so that the next one is alone on the figure.
    DestroyNow(&replica.Owner());
    EndShots();
  }
}

}
