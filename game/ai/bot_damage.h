// How bots do harm: no bullet carries it, the gun only shows a shot.
#pragma once

#include "game/weapons/damage_info.h"
#include "game/weapons/gun.h"

class kv_AISync;
class kv_PlayerDamageManager;

// The factor on a gun's damage: newcomers who lose are spared, winners are not.
float DamageFactorOfPlayer();

Vec3 PlaceOnBody();            // where a shot strikes, from the body's middle
bool IsHeadShot(int percent);  // a chance of so many in 100

// What a bot hits somebody with; none: he can't be hurt, or is on its own side.
kv_PlayerDamageManager* VictimOf(const kv_AISync& bot, const SceneObject& target);
// The record says how much, where and with what icon. Afterwards anyone may be dead, and his tree another's.
void HitDirectly(kv_PlayerDamageManager& victim, const kv_AISync& bot, Ref<kv_Gun> gun, kv_OnDamageInfo hit);
void FireForShow(kv_Gun& gun);  // seen and heard, and for a launcher more than that
