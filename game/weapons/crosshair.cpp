/*
 * Keeps the target it is given for others to read; the gun and movement lookups answer null, so
 * callers check them first.
 */
#include "game/weapons/crosshair.h"

// Leaves isHumanoid and dirFire as they were.
void kv_Crosshair::SetTarget(SceneObject* part) {
  target = part;
}
bool kv_Crosshair::targetIsDead() const {
  return false;
}
kv_GunManager* kv_Crosshair::GunManager() {
  return nullptr;
}
kv_Gun* kv_Crosshair::CurrentGun() {
  return nullptr;
}
kv_PlayerMovement* kv_Crosshair::MovementController() const {
  return nullptr;
}
void kv_Crosshair::HideAim() {}
void kv_Crosshair::ShowAim() {}
void kv_Crosshair::WhenStarted() {}
void kv_Crosshair::EachFrame() {}
