// A part of a body that can be hit.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PlayerDamageManager;
struct kv_BulletInitSettings;

class kv_BodyPart : public Component {
 public:
  float multiplier = 1;  // of the damage
  bool TakeHeatShot = false;
  Ref<kv_PlayerDamageManager> HealtScript;  // whom a hit hurts

  void GetDamage(const kv_BulletInitSettings& shot, float damage, Vec3 hitPoint);  // by the local player
};
