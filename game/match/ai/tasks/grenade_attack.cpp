/*
 * Tests whether a throw is possible, then uses up one grenade and has the bot's AISync announce
 * it.
 */
#include "game/match/ai/tasks/grenade_attack.h"

#include "engine/base/random.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_damage.h"

TaskResult GrenadeAttack::EachTick() {
  if (!MayThrow()) return TaskResult::Failure;
  kv_AISync& twin = *Me().AISync;
  kv_Gun* grenade = twin.HandGrenade();
  if (!grenade) return TaskResult::Failure;
  --Me().AttackSettings.GrenadesCount;
  twin.target = Enemy().AttackTarget();
  twin.RPCUseGrenade();
  twin.SetThrowGrenade(true);
  // Refilled for each throw, so GrenadesCount alone limits how many the bot has.
  grenade->bulletsLeft = grenade->bulletsPerClip;
  FireForShow(*grenade);
  return TaskResult::Success;
}

bool GrenadeAttack::MayThrow() const {
  if (!Enemy().Exist() || !Me().Gun || Me().AttackSettings.GrenadesCount < 1) return false;
  const float distance = Distance(Me().Root->Position(), Enemy().AttackTarget()->Position());
  // The line is checked last: with a chance of 0.05, only about one in twenty draws gets that far.
  return distance >= nearest && distance <= farthest && Random::Shared().Share() < chance &&
         HasFreeLine(farthest);
}
