/*
 * Passes the page's title keys and button flags to the menu's bar, or does nothing if the root has
 * no MenuPages.
 */
#include "game/menu/shell/menu_hud_switcher.h"

#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/menu_pages.h"

void MenuHUDSwitcher::Switch() {
  if (const auto* pages = MenuPages::Of(*this))
    pages->bar->SwitchContainer(true, categoryKey, subCategoryKey, showCurrencies, showStoreButton,
                                showLeaderboardsButton);
}
