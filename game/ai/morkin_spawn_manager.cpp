#include "game/ai/morkin_spawn_manager.h"

bool MorkinSpawnManager::IsSpawning() const {
  return spawnMorkinsCount != std::ssize(morkinsGroup);
}

// Until the waves are written, the monster mode has no monsters.
std::string MorkinSpawnManager::FreeName() {
  return "Morkin";
}
void MorkinSpawnManager::Spawn() {}
void MorkinSpawnManager::MorkinDied(kv_AISync&) {}
void MorkinSpawnManager::WhenCreated() {}
void MorkinSpawnManager::WhenMasterSwitched(const PlayerPtr&) {}
void MorkinSpawnManager::WhenRoomLeft() {}
void MorkinSpawnManager::ListCalls(CallList&) {}
