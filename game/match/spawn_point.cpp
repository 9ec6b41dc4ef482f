/*
 * Overrides the enable and start hooks with empty bodies.
 */
#include "game/match/spawn_point.h"

void kv_SpawnPoint::WhenEnabled() {}
void kv_SpawnPoint::WhenStarted() {}
