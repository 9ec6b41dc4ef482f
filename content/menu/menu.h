// The menu's screen, put together from its subsystems. Each makes its pages first, hidden and bare, and fills
// them when all are there, since they lead to each other in circles.
#pragma once

#include "content/menu/menu_look.h"
#include "game/menu/shell/menu_page.h"

class Camera;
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

// The pages of each subsystem, and what stands on them with their popups.
void MakeHome(const Menu& menu);
void FillHome(const Menu& menu);
void MakeSquad(const Menu& menu);  // with the player's own matches
void FillSquad(const Menu& menu);
void MakeOptions(const Menu& menu);  // with the side panel
void FillOptions(const Menu& menu);
void FillRewards(const Menu& menu);   // the daily gift, new levels
void FillUpgrades(const Menu& menu);  // of weapons and armour, and supplies
void MakeEquipment(const Menu& menu);
void FillEquipment(const Menu& menu);
void MakeStore(const Menu& menu);
void FillStore(const Menu& menu);
void MakeSocial(const Menu& menu);
void FillSocial(const Menu& menu);
void MakeTournaments(const Menu& menu);
void FillTournaments(const Menu& menu);

// The rest of the screen, from back to front.
BackgroundView& AddBackgrounds(SceneObject& screen, Camera& yard);  // which they cover
MenuHUDView& AddHud(MainSceneConnection& hub);                      // the bar, and room for the pages
SceneObject& AddPopups(MainSceneConnection& hub);                   // those of the way into the menu
void AddLoaders(MainSceneConnection& hub);
void AddGuide(MainSceneConnection& hub);  // after the others

// All of it, over the yard with the player's figure.
Menu BuildMenu();
// "Menu/Shop" is the menu with this page or popup open, signed in, but without a connection to the rooms.
// Further words are buttons that are pressed then; "Rich" at the end shows it for a player of level 12 with
// money, and "Cup" for the same one in a tournament.
bool RegisterMenuVisit(const std::string& path);

#include "content/menu/menu_inline.h"
