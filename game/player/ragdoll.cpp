/*
 * DestroyAfter hands its object to Destroy once, on start, with destroyAfter as the delay, so
 * nothing is counted here.
 */
#include "game/player/ragdoll.h"

#include "engine/scene/find.h"

void kv_Ragdoll::WhenCreated() {}
void kv_Ragdoll::WhenEnabled() {}
void kv_Ragdoll::WhenStarted() {}
void kv_Ragdoll::WhenDisabled() {}
void kv_Ragdoll::WhenDestroyed() {}
void kv_Ragdoll::RespawnAfter(float, const std::string&, const std::string&, int, int, Vec3) {}

void DestroyAfter::WhenStarted() {
  Destroy(&Owner(), destroyAfter);
}
