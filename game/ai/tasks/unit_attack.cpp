#include "game/ai/tasks/unit_attack.h"

#include "engine/physics/casts.h"
#include "game/ai/ai_sync.h"
#include "game/ai/bot_damage.h"

bool UnitAttack::HasFreeLine(float reach) const {
  // Start in the middle of the body, at the height of the gun: next to a wall, the gun itself may stick
  // through it.
  Vec3 from = Me().Root->Position();
  if (Me().Gun) from.y = Me().Gun->Owner().Position().y;
  CastFilter others;
  others.skip = Me().Root;
  const auto hit = Physics::Ray(from, Enemy().AttackTarget()->Position() - from, reach, others);
  return hit && &hit->object->Root() == Enemy().Root.Get();
}

void UnitAttack::Hit(const kv_OnDamageInfo& hit) {
  const BehaviorData::Unit& me = Me();
  if (me.IsDead()) return;
  if (auto* victim = VictimOf(*me.AISync, *Enemy().Root)) HitDirectly(*victim, *me.AISync, me.Gun, hit);
}
