// A part of the body that can be hit.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PlayerDamageManager;
struct kv_BulletInitSettings;

class kv_BodyPart : public Component {
 public:
  float multiplier = 1;  // damage is multiplied by this
  bool TakeHeatShot = false;
  Ref<kv_PlayerDamageManager> HealtScript;  // the avatar or bot that the part belongs to

  // Applies a hit by the local player.
  void GetDamage(const kv_BulletInitSettings& shot, float damage, Vec3 hitPoint);
};
