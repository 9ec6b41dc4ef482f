// What harm is done to somebody, and how a bullet or projectile is set up.
#pragma once

#include "engine/base/fields.h"
#include "services/rooms/value.h"

// Filled by whoever does harm, handed to the victim's kv_PlayerDamageManager, which tells it to everybody.
struct kv_OnDamageInfo {
  float mDamage = 10;
  std::string mFrom;        // the attacker: a player's nickname, a bot's name
  std::string mWeapon;      // its icon's name
  std::string mWeaponType;  // a name of kv_Gun::weaponType, or "Suicide"
  Vec3 mDirection{0};       // where the harm came from, a place in the world
  Vec3 mHitPoint{0};        // (1, 1, 1) when nothing was struck: blasts and bots
  bool mHeatShot = false;   // in the head
  int mWeaponID = 5;        // in the catalogue
  int mWeaponLevel = 0;     // as upgraded
  int mWeaponRarity = 0;
  PlayerPtr mActor;     // where the attacker is known; doesn't travel: others see who sent the record
  bool mFlash = false;  // blinds instead of hurting
};

// One for each shot; a fan of bullets shares it.
struct kv_BulletInitSettings {
  std::string m_weaponname;    // its icon's name
  std::string m_ownername;     // of the shooter's root object
  std::string m_weapontype;    // a name of kv_Gun::weaponType
  float m_damage = 0;          // up to the effective range
  float m_minDamage = 0;       // at the full range and beyond
  float m_range = 0;           // metres; 0: only shows the shot and does no harm
  float m_effectiveRange = 0;  // metres
  Vec3 m_position{0};          // of the shooter's root
  float m_ImpactForce = 0;     // on loose bodies that are hit
  float m_MaxPenetration = 0;  // how much the bullet passes through before it stops
  float m_spread = 0;          // how far it may stray: scatter.h
  float m_speed = 0;           // metres a second
  float lifeTime = 1.5f;       // seconds
  int m_weapinID = 0;          // in the catalogue
  int rarity = 0;
  int upgradeLevel = 0;
  bool isNetwork = false;  // somebody else's shot: it hurts nobody here
};
