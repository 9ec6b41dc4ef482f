/*
 * Runs a match without bots: the spawning calls return an empty Ref, both counts are 0 and the
 * other calls change nothing. Callers must therefore accept a null object, and Bots() returns the
 * member list itself.
 */
#include "game/match/game_manager.h"

kv_GameManager::BotList& kv_GameManager::Bots() {
  return bots;
}
int kv_GameManager::botCount() const {
  return 0;
}
void kv_GameManager::SetMaxBotCount(int) {}
int kv_GameManager::AvailableBotCount() const {
  return 0;
}
void kv_GameManager::SetBotCanSpawn(bool) {}
void kv_GameManager::SpawnBots() {}
Ref<SceneObject> kv_GameManager::SpawnBot(const NewBot&) {
  return {};
}
Ref<SceneObject> kv_GameManager::SpawnMorkin() {
  return {};
}
Ref<SceneObject> kv_GameManager::RespawnBot(Ref<SceneObject>) {
  return {};
}
void kv_GameManager::DestroyBot(Ref<SceneObject>, bool) {}
void kv_GameManager::DestroyBots() {}
void kv_GameManager::DestroyBotAsTeam(Team) {}
