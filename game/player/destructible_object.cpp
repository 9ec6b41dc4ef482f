#include "game/player/destructible_object.h"

#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/scene/skinned_mesh_manager.h"

void DestructibleObject::WhenCreated() {
  _transformObj = &Owner();
}

void DestructibleObject::GetDamage(float damage, Vec3 point) {
  OnDamage(damage, point);
  hitPoint = point;
  health = std::max(health - damage, 0.0f);
  if (health > 0 || std::exchange(_isDead, true)) return;
  Die();
}

void DestructibleBanner::OnDamage(float, Vec3 point) {
  if (Target) Target->AddDamage(point);
}

void DestructibleProps::Die() {
  const Vec3 place = _transformObj->Position();
  if (DestroyFx) Instantiate(*DestroyFx, _pointSpawnFx ? _pointSpawnFx->Position() : place, kNoTurn);
  if (DestroyPrefab) Instantiate(*DestroyPrefab, place, kNoTurn);
  if (IsDestructible) Destroy(_transformObj.Get());
}

void DestructibleTargetFire::Die() {
  if (Target) Target->SetEnabled(false);
  Destroy(&Owner());
}
