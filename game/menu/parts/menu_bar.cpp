/*
 * Has the menu's HUD redraw the player's info, and does nothing where the scene has no hub or the
 * hub has no HUD yet.
 */
#include "game/menu/parts/menu_bar.h"

#include "engine/scene/find.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"

void UpdateMenuBar() {
  const auto* hub = Find<MainSceneConnection>();
  if (hub && hub->_menuHUDController) hub->_menuHUDController->View().UpdatePlayerInfo();
}
