// Creates the shots: bullets, rays and projectiles, with their muzzle flashes and shells. Also displays the
// shots of other games' bots.
#include "engine/base/random.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/physics/rigid_body.h"
#include "engine/picture/camera.h"
#include "engine/picture/light.h"
#include "engine/picture/renderers.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/player/body_part.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/weapons/bullet.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/grenade.h"
#include "game/match/weapons/gun.h"
#include "game/match/weapons/gun_manager.h"
#include "game/match/weapons/pooled.h"
#include "game/match/weapons/scatter.h"
#include "services/rooms/client.h"

namespace {

// Directions of a melee attack, in degrees to the side. Other weapons only use the first one.
constexpr std::array kStrokes{0.0f, 25.0f, -25.0f};
constexpr float kFlashTime = 0.04f;  // seconds
constexpr float kFlashTurn = 57.3f;  // degrees, at most
constexpr float kGrenadeRadius = 0.1f;
constexpr int kShells = 10;  // maximum number per template
constexpr float kShellTime = 1, kShellSpeed = 4, kShellScatter = 0.5f;
// Maximum distance in metres multiplied by the field of view in degrees. At 20 metres, a shell is only one or
// two pixels long.
constexpr float kShellSight = 1200;
constexpr float kHoleLift = 0.1f;  // metres between a surface and the effect of a hit

bool IsShellSeen(Vec3 place) {
  const Camera* const camera = Camera::Main();
  return camera && Distance(camera->Owner().Position(), place) * camera->fieldOfView < kShellSight;
}

// Shells fly to the right. Players who run to the right or forwards would catch up with them, and see them
// very large, so shells keep that part of the shooter's velocity. With the rest, they would fly across the
// view as soon as the player stops.
Vec3 KeptVelocity(const SceneObject& shooter) {
  const auto* const mover = shooter.Get<CharacterMover>();
  if (!mover) return Vec3{0};
  return shooter.DirectionToWorld(glm::max(shooter.DirectionToLocal(mover->Velocity()), Vec3{0}));
}

// Displays a bot's bullet, which causes no damage.
void Show(const std::shared_ptr<Template>& bullet, const kv_BulletInitSettings& shot, Vec3 position,
          Quat rotation) {
  kv_Bullet* const shown = bullet ? Instantiate(*bullet, position, rotation).Get<kv_Bullet>() : nullptr;
  if (!shown) return;
  shown->SetUp(shot);
  shown->isTracer = true;
  shown->Fly();
}

}

// --- the direction of shots ---

Quat kv_Gun::CrosshairRotation() const {
  if (isAIGun) {
    const SceneObject* const target = syncAI ? syncAI->target.Get() : nullptr;
    return LookRotation(target ? target->Position() - crosshairPosition : Owner().Root().Forward());
  }
  if (Cross && Cross->Target()) {
    const bool follows = AppController::Instance()->Model()->InputSettings().AutoAim();
    return LookRotation(follows ? Cross->Target()->Position() - crosshairPosition : Cross->dirFire);
  }
  const kv_GunManager* const manager = GunManager();
  return manager ? manager->Owner().Rotation() : kNoTurn;
}

Vec3 kv_Gun::Muzzle() const {
  return muzzlePoint ? muzzlePoint->Position() : Owner().Position();
}

kv_BulletInitSettings kv_Gun::ShownSettings(float m_spread) const {
  kv_BulletInitSettings shot;
  shot.m_weaponname = previewIcon;
  shot.m_weapontype = EnumName(typeOfGun);
  shot.m_position = Owner().Root().Position();
  shot.m_spread = m_spread;
  shot.m_speed = bulletSpeed;
  shot.rarity = rarity;
  shot.upgradeLevel = upgradeLevel;
  shot.isNetwork = true;
  return shot;
}
kv_BulletInitSettings kv_Gun::ShotSettings() const {
  kv_BulletInitSettings shot = ShownSettings(spread);
  shot.isNetwork = false;
  shot.m_ownername = Owner().Root().name;
  shot.m_damage = damage;
  shot.m_minDamage = minDamage;
  shot.m_range = static_cast<float>(range);
  shot.m_effectiveRange = static_cast<float>(effectiveRange);
  shot.m_ImpactForce = static_cast<float>(impactForce);
  shot.m_MaxPenetration = maxPenetration;
  shot.m_weapinID = GunID;
  return shot;
}

// --- bullets ---

void kv_Gun::FireOne() {
  typeOfBullet == BulletType::Raycast ? FireOneRay() : FireOneShot();
}

// A blade attacks straight ahead and to both sides. For bots, the bullet is only displayed, and their own
// code causes the damage.
void kv_Gun::FireOneShot() {
  if (isAIGun) {
    Show(bullet, ShownSettings(spread), Muzzle(), CrosshairRotation());
  } else if (bullet) {
    const bool isSeen = shotsFired >= roundsPerTracer;
    if (isSeen) shotsFired = 0;
    const Quat aim = CrosshairRotation();
    const kv_BulletInitSettings shot = ShotSettings();
    for (const float turn : std::span(kStrokes).first(Is(weaponType::Knife) ? 3 : 1)) {
      SceneObject& made = Instantiate(*bullet, crosshairPosition, aim * AngleAxis(turn, kUp));
      if (Renderer* const picture = made.GetBelow<Renderer>(true)) picture->SetEnabled(isSeen);
      kv_Bullet* const flying = made.Get<kv_Bullet>();
      if (!flying) continue;
      flying->SetUp(shot);
      flying->seenFrom = Muzzle();
      flying->Fly();
    }
  }
  if (bulletsLeft == 0) reload(false, 0);
}

void kv_Gun::FireOneTracer(const kv_BulletInitSettings& info) {
  if (!bullet) return;
  kv_Bullet* const tracer = Instantiate(*bullet, Muzzle(), CrosshairRotation()).Get<kv_Bullet>();
  if (!tracer) return;
  tracer->SetUp(info);
  tracer->SetTracer();
  tracer->Fly();
}

// --- rays ---

// If a shot has a visible tracer, the tracer causes the damage instead of the ray.
void kv_Gun::FireOneRay() {
  const bool isKnife = Is(weaponType::Knife);
  const Camera* const view = AppController::Instance()->PlayerCamera();
  const Vec3 from = isKnife ? crosshairPosition : Muzzle();
  const SceneObject& aiming = isKnife && view ? view->Owner() : muzzlePoint ? *muzzlePoint : Owner();
  const Vec3 direction = aiming.DirectionToWorld(isKnife ? kForward : Scattered(spread));
  isFiring = false;
  if (shotsFired >= roundsPerTracer) {
    FireOneTracer(ShotSettings());
    shotsFired = 0;
    return;
  }
  std::vector<CastHit> hits;
  CastFilter others;
  others.skip = &Owner().Root();
  Physics::AllOnRay(from, direction, static_cast<float>(range), hits, others);
  for (std::size_t i = 0; i < hits.size() && static_cast<float>(i) < maxPenetration; ++i)
    ShowHits(hits[i], from);
}

void kv_Gun::ShowHits(const CastHit& hit, Vec3 from) {
  const std::string& tag = hit.object->tag;
  if (tag == "BodyPart") {
    kv_BodyPart* const part = hit.object->Get<kv_BodyPart>();
    if (!part) return;
    const float harm = DamageAt(Distance(from, hit.point), damage, minDamage,
                                static_cast<float>(effectiveRange), static_cast<float>(range));
    part->GetDamage(ShotSettings(), harm, hit.point);
    return;
  }
  const bool showsNothing = tag == "bullet" || tag == "Wood" || tag == "Concrete" || tag == "Dirt";
  if (showsNothing || Is(weaponType::Knife)) return;
  const Quat turn = FromTo(kUp, hit.normal);
  if (impactEffect) Instantiate(*impactEffect, hit.point + hit.normal * kHoleLift, turn);
  if (bulletHole) Instantiate(*bulletHole, hit.point, turn).SetParent(hit.object.Get());
}

// --- projectiles ---

kv_Gun::LaunchPose kv_Gun::NextLaunch() const {
  const Quat aim = CrosshairRotation();
  const Camera* const view = AppController::Instance()->PlayerCamera();
  const Vec3 ahead = isAIGun || !view ? aim * kForward : view->Owner().Forward();
  const Vec3 velocity = kForward * bulletSpeed + Scattered(spread);
  return {LaunchPoint(ahead), aim * FromTo(kForward, velocity)};
}

void kv_Gun::FireOneProjectile(const LaunchPose& from, bool timeout) {
  if (!grenade) return;
  const auto weapon = IsOwn() ? kv_PlayerDamageManager::GetPlayerWeaponState(GunID) : nullptr;
  if (weapon) ++weapon->ShotsNumber;
  SceneObject& thrown = Instantiate(*grenade, from.position, from.rotation);
  SparesOwn(thrown);
  kv_Grenade* const explosive = thrown.Get<kv_Grenade>();
  if (!explosive) return;
  kv_BulletInitSettings shot = ShotSettings();
  shot.m_spread = 0;  // already part of the rotation
  explosive->SetUp(shot);
  if (timeout) explosive->Detonation();
}

// Returns a point one metre in front of the muzzle, or closer if there is a wall in between.
Vec3 kv_Gun::LaunchPoint(Vec3 ahead) const {
  const Vec3 goal = Muzzle() + ahead, way = goal - crosshairPosition;
  CastFilter others;
  others.skip = &Owner().Root();
  const auto wall = Physics::Sphere(crosshairPosition, kGrenadeRadius, way, Length(way), others);
  return wall ? crosshairPosition + Normalize(way) * wall->distance : goal;
}

// Next to a wall, the projectile starts between the arms of the avatar that fires it. They must not make it
// explode.
void kv_Gun::SparesOwn(SceneObject& projectile) const {
  std::vector<Ref<Collider>> around;
  Physics::Overlap(projectile.Position(), 2 * kGrenadeRadius, around);
  const auto own = projectile.GetAllBelow<Collider>();
  for (const Ref<Collider>& near : around) {
    if (!near->Owner().IsBelow(Owner().Root())) continue;
    for (Collider* const part : own) Physics::Ignore(*part, *near);
  }
}

// --- muzzle flashes and shells ---

void kv_Gun::Flash() {
  if (muzzleFlash && (isAIGun || lightFlash) && Owner().Active())
    StartRoutine(MuzzleFlash(muzzleFlash, lightFlash));
}

Routine kv_Gun::MuzzleFlash(Ref<Renderer> muzzle, Ref<Light> light) {
  const bool isLit = !isAIGun && light;
  muzzle->Owner().SetLocalRotation(AngleAxis(Random::Shared().Between(0.0f, kFlashTurn), kForward));
  muzzle->Owner().SetActive(true);
  if (isLit && QualityController::Instance()->GetUseLight()) light->SetEnabled(true);
  co_await Seconds(kFlashTime);
  if (muzzle) muzzle->Owner().SetActive(false);
  if (isLit && light) light->SetEnabled(false);
}

// Shells that are too far away to be seen aren't created. The random numbers are drawn anyway, so that a
// match with the same seed is always the same, wherever the camera is.
void kv_Gun::EjectShell() {
  if (!shell) return;
  Random& dice = Random::Shared();
  const auto scatter = [&dice] { return dice.Between(-kShellScatter, kShellScatter); };
  const Vec3 aside{scatter(), scatter(), scatter()};
  const SceneObject& from = ejectPoint ? *ejectPoint : Owner();
  if (!IsShellSeen(from.Position())) return;
  SceneObject* const ejected = TakePooled(PullManagers::EjectedShells, shell, from.Position(),
                                          CrosshairRotation(), kShells, kShellTime);
  if (auto* const body = ejected ? ejected->Get<RigidBody>() : nullptr)
    body->SetVelocity(from.Forward() * kShellSpeed + aside + KeptVelocity(Owner().Root()));
}

// --- shots of other games' bots ---

void kv_Gun::AIFire(float m_spread, Vec3 position, Quat rotation) {
  if (!isAIGun || Is(weaponType::Launcher)) return;
  Show(bullet, ShownSettings(m_spread), position, rotation);
  PlayFireSound();
  Flash();
}

void kv_Gun::AIGrenadeFire(float m_spread, Vec3 position, Quat rotation) {
  if (!isAIGun || !Is(weaponType::Launcher)) return;
  if (bullet) ShowGrenade(*bullet, Owner(), position, rotation, ShownSettings(m_spread));
  PlayFireSound();
}
