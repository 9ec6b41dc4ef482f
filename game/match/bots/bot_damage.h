// Damage by bots. It is applied directly: the gun only shows a shot, without a real bullet.
#pragma once

#include "game/match/damage_info.h"
#include "game/match/weapons/gun.h"

class kv_AISync;
class kv_PlayerDamageManager;

// A factor on the damage of bots' guns to the player. It is lower for new players who haven't won yet, and
// higher for winners.
float DamageFactorOfPlayer();

Vec3 PlaceOnBody();            // a random hit point, relative to the middle of the body
bool IsHeadShot(int percent);  // true with this probability

// The component that takes the damage. Null if the target can't be damaged, or is on the bot's side.
kv_PlayerDamageManager* VictimOf(const kv_AISync& bot, const SceneObject& target);
// `hit` needs the damage, the hit point and the weapon's icon. Afterwards, either of them may be dead, and
// its behaviour tree may already belong to another unit.
void HitDirectly(kv_PlayerDamageManager& victim, const kv_AISync& bot, Ref<kv_Gun> gun, kv_OnDamageInfo hit);
void FireForShow(kv_Gun& gun);  // shows a shot without dealing damage, but a launcher really fires
