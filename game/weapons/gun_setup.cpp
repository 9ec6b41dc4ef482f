/*
 * SetUp() and CalcMeleeSpeed() answer false whatever they are given, and the calls that return
 * nothing leave the gun unchanged. GunManager(), controller() and m_playersync() return null, so
 * test their results before use.
 */
#include "game/weapons/gun.h"

bool kv_Gun::SetUp(const GunInitSettings&, const WeaponState&, Ref<Animator>, bool) {
  return false;
}
bool kv_Gun::CalcMeleeSpeed() {
  return false;
}
// The flag makes no difference: the result is the template's animController, shared with the
// caller, and null if none was set.
kv_Gun::Override kv_Gun::AnimController(bool) const {
  return animController;
}
void kv_Gun::OnSkinChanged() {}
void kv_Gun::SetupFireSound(MorkinType) {}
std::shared_ptr<AudioClip> kv_Gun::GetFireSound() const {
  return nullptr;
}
void kv_Gun::PlayFireSound() {}
void kv_Gun::EnableWeapon(DoubleGunHelper::Hand) {}
void kv_Gun::DisableWeapon(DoubleGunHelper::Hand, bool) {}
void kv_Gun::ActivateDoubleGun(DoubleGunHelper::Hand, bool) {}
void kv_Gun::CheckGun() {}
void kv_Gun::BeforeMeleeAttack() {}
kv_GunManager* kv_Gun::GunManager() const {
  return nullptr;
}
kv_PlayerMovement* kv_Gun::controller() const {
  return nullptr;
}
kv_PlayerSync* kv_Gun::m_playersync() const {
  return nullptr;
}
void kv_Gun::WhenCreated() {}
void kv_Gun::WhenEnabled() {}
void kv_Gun::WhenStarted() {}
void kv_Gun::WhenDisabled() {}
