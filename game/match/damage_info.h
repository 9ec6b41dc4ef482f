// Describes damage, and how bullets and projectiles are set up.
#pragma once

#include "engine/base/fields.h"
#include "services/rooms/value.h"

// Filled by the code that causes the damage, and passed to the victim's kv_PlayerDamageManager, which sends
// it to all games.
struct kv_OnDamageInfo {
  float mDamage = 10;
  std::string mFrom;        // the attacker's name: a player's nickname or a bot's name
  std::string mWeapon;      // the name of its icon
  std::string mWeaponType;  // a name of kv_Gun::weaponType, or "Suicide"
  Vec3 mDirection{0};       // the position where the damage came from
  Vec3 mHitPoint{0};        // (1, 1, 1) for explosions and hits by bots
  bool mHeatShot = false;   // the hit was in the head
  int mWeaponID = 5;        // the weapon's id in the catalogue
  int mWeaponLevel = 0;     // the weapon's upgrade level
  int mWeaponRarity = 0;
  PlayerPtr mActor;     // the attacker, if known; not sent, because other games know the sender
  bool mFlash = false;  // blinds instead of hurting
};

// The values for one shot. If it consists of several bullets, they share them.
struct kv_BulletInitSettings {
  std::string m_weaponname;    // the name of its icon
  std::string m_ownername;     // the name of the shooter's root object
  std::string m_weapontype;    // a name of kv_Gun::weaponType
  float m_damage = 0;          // damage up to the effective range
  float m_minDamage = 0;       // damage at the full range and beyond
  float m_range = 0;           // metres; 0: the shot is only displayed, and causes no damage
  float m_effectiveRange = 0;  // metres
  Vec3 m_position{0};          // position of the shooter's root object
  float m_ImpactForce = 0;     // how strongly the bullet pushes the objects that it hits
  float m_MaxPenetration = 0;  // how much material the bullet can pass through before it stops
  float m_spread = 0;          // see scatter.h
  float m_speed = 0;           // metres per second
  float lifeTime = 1.5f;       // seconds until the bullet is destroyed
  int m_weapinID = 0;          // the weapon's id in the catalogue
  int rarity = 0;
  int upgradeLevel = 0;
  bool isNetwork = false;  // displays a shot of another game; causes no damage
};
