#include "game/match_ui/mini_map.h"

#include "game/framework/core/app_controller.h"

void kv_MiniMap::WhenCreated() {
  AppController::Instance()->SetMiniMap(this);
}
