/*
 * Reports zero damage for every target and does nothing on starting.
 */
#include "game/weapons/blast.h"

int kv_Blast::CalculatePlayerDamage(const SceneObject&) const {
  return 0;
}
void kv_Blast::WhenStarted() {}
