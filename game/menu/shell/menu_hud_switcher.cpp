#include "game/menu/shell/menu_hud_switcher.h"

#include "game/framework/services/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud.h"

MenuHUDView* MenuHUDSwitcher::MenuHUD() {
  if (!_mainSceneConnection) _mainSceneConnection = Owner().Root().Get<MainSceneConnection>();
  if (!_mainSceneConnection || !_mainSceneConnection->_menuHUDController) return nullptr;
  return &_mainSceneConnection->_menuHUDController->View();
}

void MenuHUDSwitcher::Switch() {
  if (auto* hud = MenuHUD())
    hud->SwitchContainer(true, categoryKey, subCategoryKey, showCurrencies, showStoreButton,
                         showLeaderboardsButton);
}
