#include "game/match/game_manager.h"

#include "game/framework/core/app_controller.h"

void kv_GameManager::WhenCreated() {
  AppController::Instance()->SetGameManager(this);
}
