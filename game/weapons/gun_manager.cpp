/*
 * Looks guns up by id in allGuns. The current gun is found the same way, through CurrentGunID, so
 * both lookups share one rule for ids that aren't there: they answer null.
 */
#include "game/weapons/gun_manager.h"

#include "game/weapons/gun.h"

// Nothing is remembered between calls, so the answer follows CurrentGunID and allGuns at once.
// With the id at -1 it is null unless a gun is kept under -1.
kv_Gun* kv_GunManager::CurrentGun() const {
  return Gun(CurrentGunID());
}
int kv_GunManager::CurrentGunID() const {
  return -1;
}
void kv_GunManager::SetCurrentGunID(int) {}
kv_Gun* kv_GunManager::Gun(int id) const {
  // Find gives a pointer to the stored Ref, null for an unknown id, so it is tested before the Ref
  // is read.
  const Ref<kv_Gun>* gun = allGuns.Find(id);
  return gun ? gun->Get() : nullptr;
}
std::shared_ptr<PlayerSettingsData::LoadoutData> kv_GunManager::CurrentLoadout() const {
  return nullptr;
}
// A blade has no time of its own: a change to SwichTime changes this too.
float kv_GunManager::KnifeSwitchTime() const {
  return SwichTime;
}
std::string kv_GunManager::GetSawSkinPrefix() const {
  return {};
}
GamePlayHUDController* kv_GunManager::GameplayHUD() {
  return nullptr;
}
bool kv_GunManager::LoadGuns() {
  return false;
}
bool kv_GunManager::TakeCurrentWeapon() {
  return false;
}
void kv_GunManager::TakeWeapon(kv_Gun&) {}
bool kv_GunManager::HideGun(int) {
  return false;
}
bool kv_GunManager::HasInLoadout(int) const {
  return false;
}
int kv_GunManager::CanUseSubGun(int) const {
  return -1;
}
void kv_GunManager::SwitchGunParts(int, bool) {}
void kv_GunManager::SetupNetworkGun(kv_Gun&) {}
void kv_GunManager::ShowSaw(int) {}
void kv_GunManager::WhenCreated() {}
void kv_GunManager::WhenEnabled() {}
void kv_GunManager::WhenStarted() {}
void kv_GunManager::WhenDisabled() {}
void kv_GunManager::EachFrame() {}
