// When a gun fires. Depends on the player's input and aim, or on the bot, and on the time between shots.
#include "engine/animation/animator.h"
#include "engine/picture/camera.h"
#include "engine/time/time.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/delay_smooth.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/player_movement.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/sync_weapon.h"
#include "services/rooms/client.h"

namespace {

constexpr float kStrokeShown = 0.5f;    // seconds for which a melee attack is shown
constexpr float kReloadPause = 0.3f;    // seconds between the last shot of a clip and reloading
constexpr float kAimedSway = 2.5f;      // factor for how fast the view returns to rest while aiming
constexpr float kSniperSpread = 0.01f;  // the spread of an aimed sniper rifle
constexpr float kAimedSpread = 0.5f;    // other aimed guns: share of their normal spread
constexpr float kCalmings = 60;         // how many times per second decreaseSpreadPerSec is subtracted

InputSettings& Choices() {
  return AppController::Instance()->Model()->InputSettings();
}
Camera* PlayerView() {
  return AppController::Instance()->PlayerCamera();
}
bool Sprints(const kv_PlayerMovement* mover) {
  return mover && mover->sprint;
}
bool IsMateBot(SceneObject& target) {
  const kv_AISync* const bot = target.Root().Get<kv_AISync>();
  return bot && bot->IsTeammate();
}

}

// --- the local player's gun, in each frame ---

void kv_Gun::EachFrame() {
  if (!IsOwn() || !m_enabled || !PlayerView()) return;
  CheckGun();
  crosshairPosition = PlayerView()->Owner().Position();
  InputUpdate();
  if (canAIM) TakeStance();
  SyncState();
  if (!isFiring) spread -= decreaseSpreadPerSec * kCalmings * Time::FrameTime();
}

void kv_Gun::AfterFrame() {
  spread = std::min(std::max(spread, baseSpread), maxSpread);
}

bool kv_Gun::NeedsTrigger() const {
  return Is(weaponType::Sniper) || Is(weaponType::Launcher) || Is(weaponType::Knife);
}
bool kv_Gun::Attack() const {
  return CrossPlatformInputManager::GetButton("Attack") || (!NeedsTrigger() && Choices().AutoAttack());
}

bool kv_Gun::m_CanFire() const {
  const kv_PlayerMovement* const mover = controller();
  if (bulletsLeft < 1 || !CanFire || isReloading || !mover || mover->sprint || inFrontOfTheWall) return false;
  // Launchers can fire without a target.
  if (!Choices().AutoAttack() || Is(weaponType::Launcher)) return true;
  SceneObject* const target = Cross ? Cross->Target() : nullptr;
  return target && !IsMateBot(*target) && canShoot;
}

bool kv_Gun::m_CamAim() const {
  const kv_PlayerMovement* const mover = controller();
  return CanAim && mover && !mover->run && !mover->m_OnLadder;
}

bool kv_Gun::Ready() const {
  return IsDue() && NumberOfClips() > 0 && !Sprints(controller()) && !inFrontOfTheWall;
}

void kv_Gun::InputUpdate() {
  const bool attack = Attack();
  const bool fired = attack && m_CanFire() && Fire();
  isAmed = CrossPlatformInputManager::GetButton("Fire2") && m_CamAim() && !isReloading;
  if (CrossPlatformInputManager::GetButtonDown("Reload") && m_CanReload()) reload(false, 0);
  if (attack && CanFire) CheckReloading();  // the player may have picked up ammunition for an empty gun
  if (Is(weaponType::Knife)) {
    ShowStroke(attack, fired);
  } else {
    isFiring = Is(weaponType::Launcher) ? grenadeFired : fired;
  }
  Animate();
}

void kv_Gun::ShowStroke(bool attack, bool fired) {
  if (fired && !alreadyKnife) {
    isFiring = alreadyKnife = true;
    StartRoutine(EndStroke());
  } else if (attack) {
    isFiring = alreadyKnife = false;
  }
}
Routine kv_Gun::EndStroke() {
  co_await Seconds(kStrokeShown);
  isFiring = alreadyKnife = false;
}

void kv_Gun::TakeStance() {
  const bool isSniper = Is(weaponType::Sniper);
  baseSpread = !isAmed ? DefaultSpreat : isSniper ? kSniperSpread : DefaultSpreat * kAimedSpread;
  maxSpread = !isAmed ? DefaultMaxSpread : isSniper ? kSniperSpread : DefaultMaxSpread * kAimedSpread;
  if (!SwayGun) return;
  SwayGun->smooth = isAmed ? DeafultSmoothSway_ * kAimedSway : DeafultSmoothSway_;
  SwayGun->amount = isAmed ? AimSwayAmount : DefaultAmountSway;
}

void kv_Gun::SyncState() {
  kv_PlayerSync* const avatar = m_playersync();
  if (!avatar) return;
  const kv_PlayerMovement* const mover = controller();
  avatar->WeaponState = isReloading           ? "Reloading"
                        : isFiring            ? "Firing"
                        : isAmed              ? "Aimed"
                        : mover && mover->run ? "Running"
                                              : "Idle";
}

void kv_Gun::Animate() {
  if (!Animat || Is(weaponType::Launcher) || Is(weaponType::Knife)) return;
  Animat->SetBool("ReadyAttack", !Sprints(controller()) && !inFrontOfTheWall);
  Animat->SetBool("Fire", isFiring && !isReloading);
}

void kv_Gun::ShowLoaded() {
  const bool isLoaded = bulletsLeft > 0 || isReloading;
  for (const Ref<SceneObject>& part : OnAmmoLauncher) {
    if (part) part->SetActive(isLoaded || !Sync);
  }
  if (OnAmmoLauncher.empty() || !Sync || activeGrenade == isLoaded) return;
  activeGrenade = isLoaded;
  Sync->SyncOffAmmoGrenade(isLoaded);
}

// --- firing the different types of weapons ---

// Called while the trigger is held. Returns false if a shotgun couldn't fire yet.
bool kv_Gun::Fire() {
  switch (typeOfGun) {
    case weaponType::Shotgun:
      return ShotGun_Fire();
    case weaponType::Machinegun:
    case weaponType::Pistol:
      MachineGun_Fire();
      break;
    case weaponType::Sniper:
      Sniper_Fire();
      break;
    case weaponType::Burst:
      if (!isBursting) StartRoutine(Burst_Fire());
      break;
    case weaponType::Launcher:
      GrenadeFire(false);
      break;
    case weaponType::Knife:
      Knife_Fire();
      break;
    case weaponType::Count:
      break;
  }
  return true;
}

void kv_Gun::AIInputUpdate() {
  if (!Owner().Active()) return;
  Fire();
  Animate();
}

bool kv_Gun::IsDue() const {
  return nextFireTime < Time::Now();
}

// After a pause, limits the shots that are due to those of one frame.
void kv_Gun::CatchUp() {
  if (nextFireTime < Time::Now() - fireRate) nextFireTime = Time::Now() - Time::FrameTime();
}

// Fires all shots that are due. In a long frame, there may be several.
template <class Shot>
bool kv_Gun::FireWhileDue(Shot shot) {
  if (ReloadsEmptyClip()) return false;
  CatchUp();
  bool fired = false;
  while (IsDue() && bulletsLeft > 0 && !(fired && fireRate <= 0)) {
    shot();
    nextFireTime += fireRate;
    fired = true;
  }
  return fired;
}

bool kv_Gun::ShotGun_Fire() {
  int pellets = 0;  // number fired in this frame; a second shot in the same frame only has one
  return FireWhileDue([&] {
    do {
      Shoot();
    } while (++pellets < pelletsPerShot);
    AfterShot(true);
    ReloadAfterLast();
  });
}
void kv_Gun::MachineGun_Fire() {
  FireWhileDue([this] {
    Shoot();
    AfterShot(true);
    ReloadAfterLast();
    IncDoubleGunHelperId();
  });
}
void kv_Gun::Sniper_Fire() {
  FireWhileDue([this] {
    Shoot();
    AfterShot(!isAmed);
    ReloadAfterLast();
  });
}

// A burst is always fired completely, even if the clip runs out.
Routine kv_Gun::Burst_Fire() {
  if (ReloadsEmptyClip()) co_return;
  CatchUp();
  if (!IsDue()) co_return;
  isBursting = true;
  for (int i = 0; i < roundsPerBurst; ++i) {
    Shoot();
    AfterShot(true);
    co_await Seconds(lagBetweenShots);
  }
  nextFireTime += fireRate;
  ReloadAfterLast();
  while (fireRate > 0 && IsDue()) nextFireTime += fireRate;
  isBursting = false;
}

void kv_Gun::GrenadeFire(bool timeout) {
  if (grenadeFired) return;
  if (bulletsLeft == 0 && ReloadsEmptyClip()) return;
  CatchUp();
  if (!IsDue()) return;
  grenadeFired = true;
  nextFireTime += fireRate;
  StartRoutine(Launch(timeout));
}
Routine kv_Gun::Launch(bool timeout) {
  co_await Seconds(DelayFire);
  const LaunchPose from = NextLaunch();
  FireOneProjectile(from, timeout);
  Flash();
  grenadeFired = false;
  --bulletsLeft;
  Kick();
  Report(0, from.position, from.rotation);  // the same flight in all games
  PlayFireSound();
  isFiring = false;
  if (bulletsLeft < 1 && AutoReload) reload(true, 0);
  if (endOfThrowGrenade) endOfThrowGrenade();
}

// Blades need no ammunition.
void kv_Gun::Knife_Fire() {
  CatchUp();
  if (!IsDue()) return;
  FireOne();
  Report(0, crosshairPosition, CrosshairRotation());
  PlayFireSound();
  nextFireTime += fireRate;
  Kick();
  isFiring = false;
}

void kv_Gun::Shoot() {
  FireOne();
  Report(spread, Muzzle(), CrosshairRotation());
  ++shotsFired;
}

void kv_Gun::AfterShot(bool flash) {
  PlayFireSound();
  if (flash) Flash();
  EjectShell();
  --bulletsLeft;
  spread += spreadPerSecond;
  Kick();
}

void kv_Gun::ReloadAfterLast() {
  if (bulletsLeft < 1 && NumberOfClips() > 0 && AutoReload) reload(false, kReloadPause);
}

// Sends the shot to other games, and shows a bot that fires on the mini map.
void kv_Gun::Report(float shownSpread, Vec3 from, Quat direction) {
  if (Sync) Sync->Firing(std::string(EnumName(typeOfGun)), shownSpread, from, direction);
  if (isAIGun && syncAI && Rooms::IsMaster()) syncAI->ShowMiniMapEnemyItem();
}

void kv_Gun::Kick() {
  if (m_mouse) m_mouse->offsetY += kickBackAmount;
}
