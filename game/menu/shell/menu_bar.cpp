/*
 * Passes a refresh on to the bar if the scene has menu pages.
 */
#include "game/menu/shell/menu_bar.h"

#include "engine/scene/find.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"

void UpdateMenuBar() {
  if (const auto* pages = Find<MenuPages>()) pages->bar->UpdatePlayerInfo();
}
