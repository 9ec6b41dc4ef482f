/*
 * Turns a hit on one body part into a kv_OnDamageInfo, scaled by the part's multiplier, and hands
 * it to the damage manager that Healtscript refers to. Without a manager, the hit is dropped.
 */
#include "game/match/player/body_part.h"

#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"

void kv_BodyPart::GetDamage(const kv_BulletInitSettings& shot, float damage, Vec3 hitPoint) {
  if (!HealtScript) return;
  kv_OnDamageInfo info;
  // A damage of 20 on a part with multiplier 1.5 arrives as 30.
  info.mDamage = damage * multiplier;
  info.mFrom = kv_PhotonHelper::LocalName();
  info.mWeapon = shot.m_weaponname;
  info.mWeaponType = shot.m_weapontype;
  info.mDirection = shot.m_position;
  info.mHitPoint = hitPoint;
  info.mHeatShot = TakeHeatShot;
  info.mWeaponID = shot.m_weapinID;
  info.mWeaponLevel = shot.upgradeLevel;
  info.mWeaponRarity = shot.rarity;
  HealtScript->GetDamage(info);
}
