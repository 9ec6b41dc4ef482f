// Finds out what the player aims at: a target for automatic aiming and firing, or a wall that is too close.
#include "engine/physics/casts.h"
#include "engine/picture/camera.h"
#include "game/framework/core/app_controller.h"
#include "game/match/player/player_sync.h"
#include "game/match/weapons/crosshair.h"
#include "game/match/weapons/gun.h"

namespace {

constexpr float kWallDistance = 1;  // metres; guns can't fire at a wall that is closer to the eyes

}

void kv_Gun::EachPhysicsStep() {
  const Camera* const view = AppController::Instance()->PlayerCamera();
  if (!IsOwn() || !m_enabled || !canAIM || !view) return;
  canShoot = !playerOnSight.empty();
  playerOnSight.clear();
  if (Cross && !AppController::Instance()->Model()->InputSettings().AutoAim()) Cross->SetTarget(nullptr);
  if (SceneObject* const target = Cross ? Cross->Target() : nullptr) playerOnSight = target->Root().name;
  if (Is(weaponType::Launcher)) ShowLoaded();
  crosshairPosition = view->Owner().Position();
  if (!Is(weaponType::Launcher) && !Is(weaponType::Knife)) LookForTarget(view->Owner().Forward());
}

// Checks what is in front of the player, ignoring their own body: a wall that is too close, or a target.
void kv_Gun::LookForTarget(Vec3 forward) {
  CastFilter others;
  others.skip = &Owner().Root();
  const auto isTarget = [](const CastHit& hit) {
    const std::string& tag = hit.collider->Owner().tag;
    return tag == "BodyPart" || tag == "GunPart" || tag == "DestructibleObject";
  };
  const float reach = std::max(kWallDistance, static_cast<float>(effectiveRange));
  const auto seen = Physics::Ray(crosshairPosition, forward, reach, others);
  inFrontOfTheWall = seen && seen->distance <= kWallDistance && !isTarget(*seen);
  if (!seen || !isTarget(*seen) || !Cross) return;
  SceneObject& part = seen->collider->Owner();
  Cross->isHumanoid = part.tag != "DestructibleObject";
  if (Cross->isHumanoid && !IsEnemy(part.Root())) return Cross->SetTarget(nullptr);
  Cross->SetTarget(&part);
  Cross->dirFire = forward;
}

bool kv_Gun::IsEnemy(SceneObject& other) {
  kv_PlayerSync* const avatar = other.Get<kv_PlayerSync>();
  canShoot = avatar && !kv_PhotonHelper::IsOwnSide(avatar->RemoteTeam);
  if (!canShoot) return false;
  avatar->ShowMiniMapEnemyItem();
  playerOnSight = other.name;
  return true;
}
