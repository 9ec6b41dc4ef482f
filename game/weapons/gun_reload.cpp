/*
 * Here m_CanReload() answers false, and the other reload calls leave the gun's state as it is.
 */
#include "game/weapons/gun.h"

void kv_Gun::reload(bool, float) {}
bool kv_Gun::m_CanReload() const {
  return false;
}
void kv_Gun::CheckReloading() {}
void kv_Gun::StopReloading() {}
void kv_Gun::OnPickUpAmmo(int) {}
