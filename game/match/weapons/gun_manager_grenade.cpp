// Preparing and throwing a grenade, and drawing the gun again.
#include "engine/animation/animator.h"
#include "engine/time/time.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/hud/hud.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/player/slots.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/trajectory_path.h"
#include "game/widgets/gameplay_timer.h"

using Hand = DoubleGunHelper::Hand;

namespace {

constexpr const char* kButton = "AttackGrenade";
constexpr const char* kSlot = "Grenade";
constexpr float kReadyAfter = 0.5f;     // seconds of holding the button; a shorter press throws immediately
constexpr float kTimerShown = 0.5f;     // seconds for which the timer stays visible at its end
constexpr float kHandIsAway = 0.45f;    // seconds from a throw until the hand is out of view
constexpr float kWaitsForRelease = -1;  // used instead of a time: ignore the button until it is released

// If the button was pressed and released between two frames, it counts as released.
bool IsHeld() {
  return CrossPlatformInputManager::GetButton(kButton) && !CrossPlatformInputManager::GetButtonUp(kButton);
}

void ShowParts(const kv_Gun& grenade, bool shown) {
  for (const Ref<SceneObject>& part : {grenade.R_GunBody, grenade.R_GunBreechblock, grenade.R_GunMagazine}) {
    if (part) part->SetActive(shown);
  }
}

}

// On a touch screen, a press only counts while the finger stays on the button. Keys always count.
bool kv_GunManager::HandleGrenadeButton() {
  const bool held = IsHeld();
  const bool isTouched = CrossPlatformInputManager::Touch().Held(kButton);
  if (attackGrenadePressedTime >= 0 && (held || CrossPlatformInputManager::GetButtonDown(kButton))) {
    attackGrenadePressedTime += Time::FrameTime();
    if (!isTouched || (playerControls && playerControls->pointerOverButton == kButton))
      attackGrenadeOverTime += Time::FrameTime();
  }
  if (held) {
    if (attackGrenadePressedTime <= kReadyAfter || attackGrenadeOverTime <= kReadyAfter) return false;
    attackGrenadePressedTime = kWaitsForRelease;
  } else {
    const bool wasTapped = CrossPlatformInputManager::GetButtonUp(kButton) && attackGrenadeOverTime > 0 &&
                           attackGrenadeOverTime == attackGrenadePressedTime;
    attackGrenadePressedTime = attackGrenadeOverTime = 0;
    if (!wasTapped) return false;
  }
  ReadyGrenade();
  return true;
}

void kv_GunManager::ReadyGrenade() {
  const int grenade = CanUseSubGun(CurrentLoadout()->Grenade);
  if (grenade >= 0 && (isTutor || slots->CanUseSlot(kSlot))) StartThrowGrenade(CurrentGunID(), grenade);
}

// Returns the velocity with which the grenade will fly.
Vec3 kv_GunManager::LaunchVelocity(const kv_Gun& grenade) const {
  return Owner().Forward() * grenade.bulletSpeed + trajectoryPath->Owner().Forward();
}

void kv_GunManager::StartThrowGrenade(int currentId, int grenadeId) {
  kv_Gun& grenade = *Gun(grenadeId);
  CanSwich = grenadeTimeout = false;
  SetCurrentGunID(grenadeId);
  if (m_HeatAnimator) m_HeatAnimator->SetTrigger("UseGranede");
  if (kv_Gun* const gun = Gun(currentId)) gun->DisableWeapon(Hand::Left, true);

  PutIntoHands(grenade.Owner(), hands, hands.left);
  DrawWithHands();
  grenade.m_enabled = false;  // the trigger doesn't control it
  ShowParts(grenade, true);
  grenade.Owner().SetActive(true);
  if (!trajectoryPath) {
    grenade.muzzlePoint = hands.left.body ? hands.left.body->Parent() : nullptr;
    return;
  }
  grenade.muzzlePoint = &trajectoryPath->Owner();
  trajectoryPath->Show(LaunchVelocity(grenade), false, [manager = Ref(this)] {
    if (GamePlayHUDController* const hud = manager->GameplayHUD())
      hud->GrenadeTimer->Init(-1, nullptr, kTimerShown);
  });
}

// Throws the grenade when the player releases the button, or when its time is up. If a page that covers the
// match has released the button, returns to the gun instead.
void kv_GunManager::HandleGrenadeRelease() {
  const int id = CurrentLoadout()->Grenade;
  const kv_Gun* const grenade = !CanSwich && CurrentGunID() == id ? Gun(id) : nullptr;
  if (!grenade) return;
  const bool held = IsHeld();
  if (!held) attackGrenadePressedTime = attackGrenadeOverTime = 0;
  if (!grenadeWasThrown && (grenadeTimeout || !held)) {
    grenadeWasThrown = true;
    StartRoutine(ThrowGrenade(primaryGunId, id, std::exchange(grenadeTimeout, false)));
  }
  if (trajectoryPath && trajectoryPath->Visible()) trajectoryPath->Show(LaunchVelocity(*grenade), true);
}

// The grenade is only used up when it flies, so players who die or leave before keep it.
Routine kv_GunManager::ThrowGrenade(int currentId, int grenadeId, bool timedOut) {
  const Ref<kv_Gun> grenade = Gun(grenadeId);
  const bool flies = timedOut || CrossPlatformInputManager::GetButtonUp(kButton);
  if (trajectoryPath) trajectoryPath->Stop();
  if (!timedOut) StopGrenadeTimer();
  co_await NextFrame();  // the hand now holds the grenade
  co_await NextFrame();

  if (flies && (isTutor || slots->CanUseSlot(kSlot))) {
    if (m_HeatAnimator) m_HeatAnimator->SetTrigger("ThrowGranade");
    grenade->m_enabled = true;  // it follows the view until it is thrown
    grenade->endOfThrowGrenade = [manager = Ref(this), currentId, grenadeId] {
      if (!manager->isTutor) manager->slots->UseSlot(kSlot);
      manager->StartRoutine(manager->EndOfThrowGrenade(currentId, grenadeId));
    };
    grenade->GrenadeFire(timedOut);
  }
  if (grenade->grenadeFired) co_return;
  if (m_HeatAnimator) m_HeatAnimator->Rebind();
  co_await EndOfThrowGrenade(currentId, grenadeId);
}

Routine kv_GunManager::EndOfThrowGrenade(int currentId, int grenadeId) {
  const Ref<kv_Gun> gun = Gun(currentId), grenade = Gun(grenadeId);
  if (trajectoryPath) trajectoryPath->Hide();
  grenade->m_enabled = false;
  grenade->DisableWeapon(Hand::Unknow, true);
  ShowParts(*grenade, false);  // the object stays active, so that its sound continues
  co_await Seconds(kHandIsAway);
  if (gun) gun->ActivateDoubleGun(Hand::Left, true);
  co_await Seconds(SwichTime - kHandIsAway);

  grenade->Owner().SetActive(false);
  if (gun) gun->EnableWeapon(Hand::Left);
  SetCurrentGunID(currentId);
  CanSwich = true;
  grenadeWasThrown = false;
  if (gun) gun->CheckReloading();
}

void kv_GunManager::StopGrenadeTimer() {
  if (GamePlayHUDController* const hud = GameplayHUD()) hud->GrenadeTimer->Stop(false);
}
