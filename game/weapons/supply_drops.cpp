/*
 * SepUp() gives a falling kit its target, speed and type, while ListCalls() registers
 * SyncKitCall() under the name by which it is called.
 */
#include "game/weapons/supply_drops.h"

void kv_InstanceEventKit::EachFrame() {}

void kv_CallEventKit::WhenStarted() {}
void kv_CallEventKit::EachPhysicsStep() {}
void kv_CallEventKit::EachFrame() {}

void kv_AirInstantiator::WhenEnabled() {}
void kv_AirInstantiator::WhenDisabled() {}
void kv_AirInstantiator::ListCalls(CallList& calls) {
  calls.Add("SyncKitCall", &kv_AirInstantiator::SyncKitCall);
}
void kv_AirInstantiator::SyncKitCall(Vec3, int) {}

void kv_AirInstance::SepUp(Vec3 point, float speed, int type) {
  m_Position = point;
  m_speed = speed;
  m_type = type;
  // Tells a target that was given from m_Position's initial zero, which could be a real place.
  InfoRecive = true;
}
void kv_AirInstance::EachFrame() {}
