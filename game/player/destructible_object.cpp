/*
 * Takes health from an object with each hit and calls its Die() when none is left, which differs
 * between props and fire targets. OnDamage() hears of every hit, even after death.
 */
#include "game/player/destructible_object.h"

#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/scene/skinned_mesh_manager.h"
#include "game/weapons/blast.h"

void DestructibleObject::WhenCreated() {
  _transformObj = &Owner();
}

void DestructibleObject::GetDamage(float damage, Vec3 point, const std::string& from) {
  OnDamage(damage, point);
  hitPoint = point;
  hitFrom = from;
  health = std::max(health - damage, 0.0f);
  // Lets Die() run only once. With 100 health and hits of 60, the first leaves 40, the second
  // kills, and a third stops here.
  if (health > 0 || std::exchange(_isDead, true)) return;
  Die();
}

void DestructibleBanner::OnDamage(float, Vec3 point) {
  if (Target) Target->AddDamage(point);
}

void DestructibleProps::Die() {
  const Vec3 place = _transformObj->Position();
  if (DestroyFx) {
    SceneObject& effect = Instantiate(*DestroyFx, _pointSpawnFx ? _pointSpawnFx->Position() : place, kNoTurn);
    // A blast set off by the destruction is credited to whoever hit last.
    if (auto* blast = effect.Get<kv_Blast>()) blast->ownerName = hitFrom;
  }
  if (DestroyPrefab) Instantiate(*DestroyPrefab, place, kNoTurn);
  if (IsDestructible) Destroy(_transformObj.Get());
}

void DestructibleTargetFire::Die() {
  if (Target) Target->SetEnabled(false);
  Destroy(&Owner());
}
