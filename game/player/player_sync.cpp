/*
 * Carries a shot from the gun to the other games: kv_SyncWeapon::Firing() passes it to IsFire() of
 * the avatar's kv_PlayerSync, and FireSync is the call registered for the receiving side.
 */
#include "game/player/player_sync.h"

#include "engine/scene/scene_object.h"
#include "game/player/sync_weapon.h"

void kv_PlayerSync::ListCalls(CallList& calls) {
  calls.Add("FireSync", &kv_PlayerSync::FireSync, From::Controller);
}

void kv_PlayerSync::WhenCreated() {}
void kv_PlayerSync::WhenEnabled() {}
void kv_PlayerSync::WhenDisabled() {}
void kv_PlayerSync::EachFrame() {}
void kv_PlayerSync::WriteStream(StreamWriter&) {}
void kv_PlayerSync::ReadStream(StreamReader&) {}
void kv_PlayerSync::OnCharacterChanged(const std::string&) {}
void kv_PlayerSync::GetTeamRemote() {}
void kv_PlayerSync::TeamMate() {}
void kv_PlayerSync::Enemy() {}
void kv_PlayerSync::ShowMiniMapEnemyItem() {}
void kv_PlayerSync::ShowMiniMapAllyItem() {}

void kv_SyncWeapon::WhenCreated() {
  // Looked up once, at the root, as the weapon may sit anywhere below it.
  m_sync = Owner().Root().Get<kv_PlayerSync>();
}

// Without a kv_PlayerSync at the root the shot is told to nobody.
void kv_SyncWeapon::Firing(const std::string& m_type, float m_spread, Vec3 position, Quat rot) {
  if (m_sync) m_sync->IsFire(m_type, m_spread, position, rot);
}
