/*
 * Applies damage to breakable objects and lets each kind react in its own way. Every hit passes
 * through GetDamage, which calls OnDamage first and Die once the health reaches zero. A prop's Die
 * then reports the break, leaves its remains and destroys the object.
 */
#include "game/match/weapons/destructible_object.h"

#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/scene/skinned_mesh_manager.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"
#include "game/match/weapons/blast.h"
#include "game/match/weapons/broken_props.h"

void DestructibleObject::WhenCreated() {
  _transformObj = &Owner();
}

void DestructibleObject::GetDamage(float damage, Vec3 point, const std::string& from) {
  OnDamage(damage, point);
  hitPoint = point;
  hitFrom = from;
  health = std::max(health - damage, 0.0f);
  // Later hits still reach OnDamage, but not Die. With 30 health left, a hit of 50 gives 0, not
  // -20.
  if (health > 0 || std::exchange(_isDead, true)) return;
  Die();
}

void DestructibleBanner::OnDamage(float, Vec3 point) {
  if (Target) Target->AddDamage(point);
}

void DestructibleProps::BreakAsElsewhere(bool visibly) {
  // Set before GetDamage, because Die reads both flags during that call.
  brokeElsewhere_ = true, isVisible_ = visibly;
  GetDamage(health, Vec3{0});
}

void DestructibleProps::Die() {
  const Vec3 place = _transformObj->Position();
  // A break that came from another game isn't reported again.
  if (!brokeElsewhere_) Report(place);
  if (isVisible_) LeaveBehind(place);
  if (IsDestructible) Destroy(_transformObj.Get());
}

void DestructibleProps::Report(Vec3 place) const {
  const kv_GameManager* const match = kv_UtilityHelper::GetGameManager();
  if (auto* const others = match ? match->Get<BrokenProps>() : nullptr) others->Report(place);
}

void DestructibleProps::LeaveBehind(Vec3 place) const {
  if (DestroyFx) {
    SceneObject& effect = Instantiate(*DestroyFx, _pointSpawnFx ? _pointSpawnFx->Position() : place, kNoTurn);
    // GetDamage stored hitFrom before calling Die; it's empty after BreakAsElsewhere.
    if (auto* blast = effect.Get<kv_Blast>()) blast->ownerName = hitFrom, blast->isNetwork = brokeElsewhere_;
  }
  if (DestroyPrefab) Instantiate(*DestroyPrefab, place, kNoTurn);
}

void DestructibleTargetFire::Die() {
  if (Target) Target->SetEnabled(false);
  Destroy(&Owner());
}
