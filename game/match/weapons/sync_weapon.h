// Sends a gun's shots to other games. Belongs on each gun of the local player.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class kv_PlayerSync;

class kv_SyncWeapon : public Component {
 public:
  Ref<kv_PlayerSync> m_sync;  // belongs to the avatar that holds the gun

  void Firing(const std::string& m_type, float m_spread, Vec3 position, Quat rot);
  void SyncOffAmmoGrenade(bool) {}  // does nothing: other players always see a loaded launcher

 protected:
  void WhenCreated() override;
};
