/*
 * Hands a gun's shots to the kv_PlayerSync on its root object, and drops them if there is none.
 */
#include "game/match/weapons/sync_weapon.h"

#include "game/match/player/player_sync.h"

void kv_SyncWeapon::WhenCreated() {
  m_sync = Owner().Root().Get<kv_PlayerSync>();
}

void kv_SyncWeapon::Firing(const std::string& m_type, float m_spread, Vec3 position, Quat rot) {
  if (m_sync) m_sync->IsFire(m_type, m_spread, position, rot);
}
