#include "game/match/rules/spawn_point.h"

#include "engine/picture/renderers.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/utility_helper.h"

void kv_SpawnPoint::WhenEnabled() {
  if (kv_GameManager* manager = kv_UtilityHelper::GetGameManager()) manager->RegisterSpawnPoint(*this);
}

void kv_SpawnPoint::WhenStarted() {
  SpawnSpace = 0.4f;
  if (Renderer* look = Get<Renderer>()) look->SetEnabled(false);
}
