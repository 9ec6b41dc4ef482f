// The menu's screen, and what its pages are made with.
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/shell/menu_page.h"

class MainSceneConnection;
class MenuHUDSwitcher;
class MenuHUDView;

struct Menu {
  MainSceneConnection& hub;  // on the root of the screen
  MenuHUDView& hud;
  BackgroundView& background;
  MenuPages& pages;
  SceneObject& popups;
};

// A page's hidden object with its controller and view. Whoever wants to open it asks menu.pages for the
// class.
//   NewPage<ShopController>(menu, "Shop");
template <class Controller>
Controller& NewPage(const Menu& menu, const std::string& name,
                    void (BackgroundView::*background)() = &BackgroundView::OnCommonShowClick);

// The title of a page in the bar, with a part of it behind a slash, and the arrow that leads back. Both texts
// are keys; the second one may be empty.
//   AddHeader(view, "shop_title", {}, &ShopView::OnShopBtnBackClick);
template <class View, class Page>
MenuHUDSwitcher& AddHeader(View& view, const std::string& titleKey, const std::string& partKey,
                           void (Page::*back)());

// All of it, over the yard with the player's figure.
Menu BuildMenu();
// "Menu/Shop" is the menu with this page or popup open, signed in, but without a connection to the rooms.
// Further words are buttons that are pressed then; "Rich" at the end shows it for a player of level 12 with
// money, and "Cup" for the same one in a tournament.
bool RegisterMenuVisit(const std::string& path);

#include "content/menu/menu_inline.h"
