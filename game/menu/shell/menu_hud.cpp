#include "game/menu/shell/menu_hud.h"

void MenuHUDView::UpdatePlayerInfo() {}

void MenuHUDController::HandleBack(bool, bool) {}
