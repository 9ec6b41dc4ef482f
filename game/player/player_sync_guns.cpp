/*
 * Tells the other players of a shot: IsFire hands its four values to Call, which is to run
 * FireSync on their side.
 */
#include "game/player/player_sync.h"

void kv_PlayerSync::IsFire(const std::string& m_type, float t_spread, Vec3 pos, Quat rot) {
  // The values must stand in the order of FireSync's parameters: type, spread, position, rotation.
  // To::Others leaves out the caller.
  Call(&kv_PlayerSync::FireSync, To::Others, Kept::No, m_type, t_spread, pos, rot);
}

void kv_PlayerSync::FireSync(std::string, float, Vec3, Quat) {}
bool kv_PlayerSync::ValidAnim() const {
  return false;
}
bool kv_PlayerSync::CanSetupGun() const {
  return false;
}
bool kv_PlayerSync::CheckKnife() const {
  return false;
}
bool kv_PlayerSync::CheckGrenade() const {
  return false;
}
void kv_PlayerSync::LoadGunContainers() {}
void kv_PlayerSync::SetupGunParts(SceneObject&, SceneObject*, SceneObject*) {}
void kv_PlayerSync::SetupGun(int, bool, int, float) {}
void kv_PlayerSync::ChangeSkin(const std::string&, const std::string&) {}
void kv_PlayerSync::SetAnimatorController(kv_NetworkGun&) {}
void kv_PlayerSync::SyncOffAmmoGrenade(bool) {}
void kv_PlayerSync::CheckShotGunReloading() {}
