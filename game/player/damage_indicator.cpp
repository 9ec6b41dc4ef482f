/*
 * Defines the indicator's callbacks and AttackFrom() with empty bodies.
 */
#include "game/player/damage_indicator.h"

void kv_DamageIndicator::WhenStarted() {}
void kv_DamageIndicator::EachFrame() {}
void kv_DamageIndicator::WhenDestroyed() {}
void kv_DamageIndicator::AttackFrom(Vec3) {}
