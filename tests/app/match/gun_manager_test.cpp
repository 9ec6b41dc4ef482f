// What players can do with the weapons in their loadout during a match.
#include "game/match/weapons/gun_manager.h"

#include "engine/animation/animator.h"
#include "engine/input/input.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/time/time.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/body_part_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/weapons/gun.h"
#include "tests/app/match/avatar_games.h"

namespace {

// Plays a match as the local player and presses the game's buttons to see how kv_GunManager draws,
// fires, reloads and swaps weapons. Each test calls Begin first, which enters the match and finds
// the manager of the player's own avatar. Hold only notes a button in `next`; a callback in the
// message phase of the following frame presses it, and Hold releases it once the time has been
// played. Thus the game sees a press at a fixed point of the frame.
class GunManagerTest : public AvatarGames {
 protected:
  void Begin() {
    Enter();
    own->Get<kv_PlayerMovement>()->SetEnabled(false);  // there is no ground to stand on
    guns = own->GetBelow<kv_GunManager>();
    // A failure here leaves only this method, not the test that called it.
    ASSERT_TRUE(guns && guns->CurrentGun());
    Frame::At(Phase::Messages, [this] {
      // The exchange empties `next`, so the button is pressed once and not again in each frame.
      if (!next.empty()) CrossPlatformInputManager::Touch().Press(std::exchange(next, ""));
    });
  }
  void Hold(const char* button, float seconds) {
    next = button;
    Play(seconds);
    CrossPlatformInputManager::Touch().Release(button);
  }
  Ref<kv_GunManager> guns;
  std::string next;  // the button that is pressed in the next frame
};

}

TEST_F(GunManagerTest, TheLoadoutsGunIsDrawnFiresAndReloads) {
  Begin();
  kv_Gun& gun = *guns->CurrentGun();
  EXPECT_EQ(gun.GunID, guns->CurrentLoadout()->PrimaryWeaponID);
  EXPECT_TRUE(gun.Owner().Active());
  EXPECT_TRUE(gun.R_GunBody->IsBelow(*guns->animatorContainer));
  EXPECT_FALSE(guns->TakeCurrentWeapon());  // it is already in the hand
  for (const Renderer* part : own->GetBelow<kv_BodyPartManager>()->Owner().GetAllBelow<Renderer>(true))
    EXPECT_EQ(part->castsShadows, Renderer::Shadows::Only);

  Hold("Attack", 0.5f);
  EXPECT_LT(gun.bulletsLeft, gun.bulletsPerClip);
  Hold("Reload", 0.1f);
  // The extra two seconds leave time for the reload to begin and for the gun to come back up.
  Play(gun.reloadTime + 2);
  EXPECT_EQ(gun.bulletsLeft, gun.bulletsPerClip);
}

TEST_F(GunManagerTest, TheGunReturnsAfterAMeleeAttack) {
  Begin();
  const int gun = guns->CurrentGunID(), blade = guns->CurrentLoadout()->Melee;
  Hold("AttackMelee", 0.1f);
  EXPECT_EQ(guns->CurrentGunID(), blade);
  EXPECT_EQ(guns->PrimaryGunId(), gun);
  // Weapons can't be switched during the stroke; both this and firing must be possible again
  // afterwards.
  EXPECT_FALSE(guns->CanSwich);
  Play(0.4f);
  EXPECT_TRUE(guns->Gun(blade)->Owner().Active());
  Play(2);
  EXPECT_EQ(guns->CurrentGunID(), gun);
  EXPECT_TRUE(guns->CanSwich && guns->CurrentGun()->CanFire);
  EXPECT_FALSE(guns->Gun(blade)->Owner().Active());

  Hold("AttackMelee", 0.1f);
  guns->SetEnabled(false);  // the same happens when the player dies
  // No frame is played in between, so disabling the manager must bring back the gun immediately,
  // even in the middle of a stroke.
  EXPECT_EQ(guns->CurrentGunID(), gun);
}

TEST_F(GunManagerTest, NothingStaysInTheHandsAfterAMeleeAttack) {
  constexpr int kKnife = 4, kKnuckles = 34;  // knuckles are worn on both hands
  Begin();
  // Counts the visible meshes in the hands. Anything that a blade leaves behind raises the number
  // above `before`.
  const auto seen = [this] { return guns->animatorContainer->GetAllBelow<MeshRenderer>().size(); };
  const auto before = seen();
  for (const int blade : {kKnife, kKnuckles}) {
    SCOPED_TRACE(blade);
    guns->CurrentLoadout()->Melee = blade;
    // The new blade is already in the loadout at this point, so that loading the guns again picks
    // it up before the weapon is taken.
    guns->SetGunActivated(false);
    guns->LoadGuns();
    guns->TakeCurrentWeapon();
    // The second stroke shows whether the blade can be drawn again after it was put away.
    for (int stroke = 0; stroke < 2; ++stroke) {
      Hold("AttackMelee", 0.3f);
      EXPECT_GT(seen(), before);
      Play(2);
      EXPECT_EQ(seen(), before);
    }
  }
}

TEST_F(GunManagerTest, OnlyAnActualMeleeAttackOrThrowEndsAReload) {
  Begin();
  // Without grenades, the key for throwing one has nothing to throw and must leave the reload
  // alone.
  Own::Profile()->Slots.Set("Grenade", 0);
  Own::Profile()->updateNeeded = true;
  Play(0.3f);
  kv_Gun& gun = *guns->CurrentGun();
  kv_Gun& blade = *guns->Gun(guns->CurrentLoadout()->Melee);
  const int clips = gun.clipsLeft;
  gun.bulletsLeft = 0;
  Hold("Reload", 0.1f);
  ASSERT_TRUE(gun.isReloading);
  // The reload must really change the speed, or the later check for a speed of 1 would prove
  // nothing.
  ASSERT_NE(gun.Animat->speed, 1);
  blade.nextFireTime = Time::Now() + 1;  // the blade has just been used, so it can't strike yet
  Hold("AttackMelee", 0.1f);
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Input::HoldPointer(true);
  for (const bool down : {true, false}) {
    Input::FeedKey(Key::G, down);
    PlayFrame();
  }
  // The refused stroke and throw must not have delayed the reload, which now ends and costs one
  // clip.
  Play(gun.reloadTime);
  EXPECT_EQ(gun.bulletsLeft, gun.bulletsPerClip);
  EXPECT_EQ(gun.clipsLeft, clips - 1);

  gun.bulletsLeft = 1;
  Hold("Reload", 0.1f);
  ASSERT_TRUE(gun.isReloading);
  Hold("AttackMelee", 0.1f);
  EXPECT_FALSE(gun.isReloading || guns->CanSwich);
  EXPECT_EQ(gun.Animat->speed, 1) << "the blade must not be used at the speed of the reload animation";
  Play(gun.reloadTime);
  // The time of the reload has passed, yet the single round is still all there is: the stroke has
  // cancelled the reload and not just hidden it.
  EXPECT_EQ(gun.bulletsLeft, 1);
}
