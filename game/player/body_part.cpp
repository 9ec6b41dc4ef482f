/*
 * Packs a hit into one record and passes it to HealtScript, with the damage scaled by this part:
 * 30 with a multiplier of 2 arrives as 60. Without a HealtScript, the hit has no effect.
 */
#include "game/player/body_part.h"

#include "game/player/player_damage_manager.h"
#include "game/weapons/damage_info.h"

void kv_BodyPart::GetDamage(float damage, const std::string& from, const std::string& weapon,
                            const std::string& weaponType, Vec3 attacker, Vec3 hitPoint, int weaponId,
                            int level, int rarity) {
  if (!HealtScript) return;
  kv_OnDamageInfo info;
  info.mDamage = damage * multiplier;
  info.mFrom = from;
  info.mWeapon = weapon;
  info.mWeaponType = weaponType;
  info.mDirection = attacker;
  info.mHitPoint = hitPoint;
  info.mHeatShot = TakeHeatShot;
  info.mWeaponID = weaponId;
  info.mWeaponLevel = level;
  info.mWeaponRarity = rarity;
  HealtScript->GetDamage(info);
}
