// The menu's screen, and the functions that create its pages.
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/shell/menu_page.h"

class MainSceneConnection;
class MenuHUDSwitcher;
class MenuHUDView;

struct Menu {
  MainSceneConnection& hub;  // on the screen's root object
  MenuHUDView& hud;
  BackgroundView& background;
  MenuPages& pages;
  SceneObject& popups;
};

// Adds a page: a hidden object with its controller and view. Other code opens it through menu.pages, by its
// class.
//   NewPage<ShopController>(menu, "Shop");
template <class Controller>
Controller& NewPage(const Menu& menu, const std::string& name,
                    void (BackgroundView::*background)() = &BackgroundView::OnCommonShowClick);

// Adds a page's title to the bar, and the arrow that leads back. Both texts are keys: `partKey` is shown
// behind the title and a slash, unless it is empty.
//   AddHeader(view, "shop_title", {}, &ShopView::OnShopBtnBackClick);
template <class View, class Page>
MenuHUDSwitcher& AddHeader(View& view, const std::string& titleKey, const std::string& partKey,
                           void (Page::*back)());

// Builds the complete menu, in front of the yard with the player's figure.
Menu BuildMenu();
// Registers scenes for looking at the menu alone: "Menu/Shop" opens this page or popup. The player is signed
// in, but not connected to the rooms service. Further words name buttons to press, one after the other.
// "Rich" at the end shows a level 12 player with money, and "Cup" the same player in a tournament.
bool RegisterMenuVisit(const std::string& path);

#include "content/menu/menu_inline.h"
