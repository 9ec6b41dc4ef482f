/*
 * Leaves the hands where they are: none of its callbacks moves anything.
 */
#include "game/weapons/gun_bob.h"

void kv_GunBob::WhenCreated() {}
void kv_GunBob::EachFrame() {}
void kv_GunBob::EachPhysicsStep() {}
