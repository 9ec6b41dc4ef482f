/*
 * Registers the calls by which games tell each other of hits, health and deaths. The other hooks
 * and ways to do harm have empty bodies.
 */
#include "game/player/player_damage_manager.h"

void kv_PlayerDamageManager::ListCalls(CallList& calls) {
  // The one call here without From::Controller: a hit is reported by whoever dealt it, not by the
  // victim's controller. What follows from it, health, death and spree, is limited to the
  // controller.
  calls.Add("SyncDamage", &kv_PlayerDamageManager::SyncDamage);
  calls.Add("SyncHealth", &kv_PlayerDamageManager::SyncHealth, From::Controller);
  calls.Add("SyncMaxHealth", &kv_PlayerDamageManager::SyncMaxHealth, From::Controller);
  calls.Add("SyncDie", &kv_PlayerDamageManager::SyncDie, From::Controller);
  calls.Add("SyncKillingSpree", &kv_PlayerDamageManager::SyncKillingSpree, From::Controller);
}

void kv_PlayerDamageManager::WhenStarted() {}
void kv_PlayerDamageManager::WhenEnabled() {}
void kv_PlayerDamageManager::WhenDisabled() {}
void kv_PlayerDamageManager::EachFrame() {}
void kv_PlayerDamageManager::AfterFrame() {}

void kv_PlayerDamageManager::GetDamage(const kv_OnDamageInfo&) {}
void kv_PlayerDamageManager::GetFallDamage(float) {}
void kv_PlayerDamageManager::Suicide() {}
void kv_PlayerDamageManager::OnPickUp(float) {}
void kv_PlayerDamageManager::UpdateMorkinMaxHealth() {}

void kv_PlayerDamageManager::SyncDamage(const Hit&, const CallInfo&) {}
void kv_PlayerDamageManager::SyncHealth(float) {}
void kv_PlayerDamageManager::SyncMaxHealth(float) {}
