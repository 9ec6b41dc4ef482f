#include "game/ai/tasks/unit_attack.h"

#include "engine/physics/casts.h"
#include "game/ai/ai_sync.h"
#include "game/player/player_damage_manager.h"

bool UnitAttack::HasFreeLine(float reach) const {
  const Vec3 from = Me().Gun->Owner().Position();
  CastFilter others;
  others.skip = Me().Root;
  const auto hit = Physics::Ray(from, Enemy().AttackTarget()->Position() - from, reach, others);
  return hit && &hit->object->Root() == Enemy().Root.Get();
}

void UnitAttack::Hit(kv_OnDamageInfo hit) {
  const BehaviorData::Unit& me = Me();
  if (me.IsDead()) return;
  const auto* victim = Enemy().Root->Get<kv_AISync>();
  if (victim && me.AISync->GetGameMode() != GameMode::FFA && victim->Team() == me.AISync->Team()) return;
  auto* health = Enemy().Root->Get<kv_PlayerDamageManager>();
  if (!health) return;
  hit.mDirection = Object().Position();
  hit.mFrom = me.AISync->aiName;
  if (me.Gun) {
    hit.mWeaponID = me.Gun->GunID;
    hit.mWeaponType = EnumName(me.Gun->typeOfGun);
  }
  const Ref<kv_Gun> gun = me.Gun;
  health->GetDamage(hit);
  if (gun) Fire(*gun);
}

void UnitAttack::Fire(kv_Gun& gun) {
  gun.CanFire = gun.canAIM = false;
  gun.isAIGun = true;
  if (gun.muzzlePoint) gun.crosshairPosition = gun.muzzlePoint->Position();
  gun.AIInputUpdate();
}
