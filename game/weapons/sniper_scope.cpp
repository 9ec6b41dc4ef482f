/*
 * Measuring the distance and the work of each frame do nothing here.
 */
#include "game/weapons/sniper_scope.h"

void kv_SniperScope::GetDistance() {}
void kv_SniperScope::WhenCreated() {}
void kv_SniperScope::EachFrame() {}
