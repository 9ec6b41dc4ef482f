/*
 * CrosshairRotation() answers with no turn, and the bots' two fire calls launch nothing.
 */
#include "game/weapons/gun.h"

Quat kv_Gun::CrosshairRotation() const {
  return kNoTurn;
}
void kv_Gun::AIFire(float, Vec3, Quat) {}
void kv_Gun::AIGrenadeFire(float, Vec3, Quat) {}
