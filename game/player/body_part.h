// A part of a body that can be hit.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PlayerDamageManager;

class kv_BodyPart : public Component {
 public:
  float multiplier = 1;  // of the damage
  bool TakeHeatShot = false;
  Ref<kv_PlayerDamageManager> HealtScript;  // whom a hit hurts

  void GetDamage(float damage, const std::string& from, const std::string& weapon,
                 const std::string& weaponType, Vec3 attacker, Vec3 hitPoint, int weaponId, int level,
                 int rarity);
};
