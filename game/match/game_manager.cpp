/*
 * Makes the manager known to AppController as soon as it is created. The other methods here do
 * nothing or give neutral answers: no weather and no boosts.
 */
#include "game/match/game_manager.h"

#include "game/framework/core/app_controller.h"

void kv_GameManager::WhenCreated() {
  AppController::Instance()->SetGameManager(this);
}

void kv_GameManager::RegisterSpawnPoint(kv_SpawnPoint&) {}
// The answer is the same for any list, even an empty one: position 0 and no turn.
kv_GameManager::SpawnPlace kv_GameManager::GetSpawn(const Points&) const {
  return {};
}
void kv_GameManager::SetPlayerTeam(const PlayerPtr&) {}
void kv_GameManager::SpawnPlayer(Team) {}
void kv_GameManager::DestroyPlayer(Ref<SceneObject>) {}
void kv_GameManager::RoomCameraActivated(bool) {}
WeatherController* kv_GameManager::WeatherController() {
  return nullptr;
}
bool kv_GameManager::BoostDamageActivated() {
  return false;
}
bool kv_GameManager::BoostExperienceActivated() {
  return false;
}
void kv_GameManager::WhenPaused(bool) {}
void kv_GameManager::WhenPlayerJoined(const PlayerPtr&) {}
void kv_GameManager::WhenPlayerLeft(const PlayerPtr&) {}
void kv_GameManager::WhenMasterSwitched(const PlayerPtr&) {}
void kv_GameManager::WhenConnectionFailed(int) {}
void kv_GameManager::WhenDisconnected() {}
