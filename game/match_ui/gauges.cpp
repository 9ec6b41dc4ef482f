/*
 * Accepts the gauges' values without changing what is shown; SetWeaponIcon answers false for every
 * name.
 */
#include "game/match_ui/gauges.h"

void HPController::SetHp(float, float, float) {}

void ArmorController::SetArmor(float, float) {}

void AmmoController::SetBulletsLeft(int, int, bool) {}
bool AmmoController::SetWeaponIcon(const std::string&) {
  return false;
}
void AmmoController::WhenCreated() {}
