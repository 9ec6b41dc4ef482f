/*
 * Answers no whenever it is asked whether the gun is ready, attacks, may fire or may aim; the
 * input and frame steps change nothing.
 */
#include "game/weapons/gun.h"

bool kv_Gun::Ready() const {
  return false;
}
bool kv_Gun::Attack() const {
  return false;
}
bool kv_Gun::m_CanFire() const {
  return false;
}
bool kv_Gun::m_CamAim() const {
  return false;
}
void kv_Gun::AIInputUpdate() {}
void kv_Gun::GrenadeFire(bool) {}
void kv_Gun::Knife_Fire() {}
void kv_Gun::EachFrame() {}
void kv_Gun::AfterFrame() {}
void kv_Gun::EachPhysicsStep() {}
