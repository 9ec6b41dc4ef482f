/*
 * Keeps its own copy of the shot's settings; starting, physics steps and touches change nothing.
 */
#include "game/weapons/grenade.h"

void kv_Grenade::SetUp(const kv_BulletInitSettings& s) {
  settings = s;
}
void kv_Grenade::Detonation() {}
void kv_Grenade::ConfigureBlast(SceneObject&) const {}
void kv_Grenade::WhenStarted() {}
void kv_Grenade::EachPhysicsStep() {}
void kv_Grenade::WhenTouched(const Contact&) {}
