/*
 * Hands the map to AppController on creation and remembers its target; both icon methods answer
 * false.
 */
#include "game/match_ui/mini_map.h"

#include "game/framework/core/app_controller.h"

void kv_MiniMap::WhenCreated() {
  AppController::Instance()->SetMiniMap(this);
}

void kv_MiniMap::SetTarget(SceneObject* t) {
  m_Target = t;
}

bool kv_IconItem::DelayStart(float, float, int) {
  return false;
}

bool kv_MiniMapItem::ShowIcon(int, bool) {
  return false;
}
