// The icon for a bot's weapon in lists and in the kill feed.
#pragma once

#include "game/match/weapons/gun.h"

inline std::string WeaponImageOf(kv_Gun::weaponType type) {
  switch (type) {
    case kv_Gun::weaponType::Shotgun:
      return "image_weapon_ks_shotgun_01";
    case kv_Gun::weaponType::Machinegun:
      return "image_weapon_ks_riffle_01";
    case kv_Gun::weaponType::Pistol:
      return "image_weapon_ks_pistol_01";
    default:
      return "image_empty";
  }
}
