/*
 * Answers every question for an assist score with 0, whatever its arguments; deaths and kills
 * change nothing.
 */
#include "game/player/player_damage_manager.h"

void kv_PlayerDamageManager::SyncDie(const Death&) {}
void kv_PlayerDamageManager::Die(const Death&) {}
void kv_PlayerDamageManager::OnKillEnemy() {}
int kv_PlayerDamageManager::GetAssistScore(const std::string&, bool) {
  return 0;
}
void kv_PlayerDamageManager::CheatKillSelf() {}
