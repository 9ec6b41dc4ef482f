/*
 * Ties a weapon in somebody's hands to the kv_Gun that it stands for. SetGun() copies the id and
 * type, so the Is() tests don't go back to the gun.
 */
#include "game/weapons/network_gun.h"

#include "engine/base/names.h"

void kv_NetworkGun::SetGun(kv_Gun* gun) {
  // Null keeps the previous gun, together with its id and type.
  if (!gun) return;
  IsGun = gun;
  WeaponID = gun->GunID;
  m_weaponType = gun->typeOfGun;
}
bool kv_NetworkGun::Is(const std::string& type) const {
  // Compares names exactly, so "knife" in small letters doesn't match Knife.
  return EnumName(m_weaponType) == type;
}
void kv_NetworkGun::ShowParts(bool, DoubleGunHelper::Hand) {}
void kv_NetworkGun::Fire(float, Vec3, Quat, AudioSource*) {}
void kv_NetworkGun::GrenadeFire(float, Vec3, Quat, AudioSource*) {}
void kv_NetworkGun::KnifeFire() {}
void kv_NetworkGun::DesactiveGrenade(bool, const std::shared_ptr<Material>&) {}
std::shared_ptr<AudioClip> kv_NetworkGun::GetFireSound(AudioSource&) const {
  return nullptr;
}
void kv_NetworkGun::WhenCreated() {}
void kv_NetworkGun::WhenEnabled() {}
void kv_NetworkGun::WhenDisabled() {}
void kv_NetworkGun::WhenDestroyed() {}
