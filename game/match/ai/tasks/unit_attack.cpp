/*
 * Passes a hit on to the enemy, unless the unit is dead or VictimOf() finds no victim.
 */
#include "game/match/ai/tasks/unit_attack.h"

#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_damage.h"

void UnitAttack::Hit(const kv_OnDamageInfo& hit) {
  const BehaviorData::Unit& me = Me();
  if (me.IsDead()) return;
  if (auto* victim = VictimOf(*me.AISync, *Enemy().Root)) HitDirectly(*victim, *me.AISync, me.Gun, hit);
}
