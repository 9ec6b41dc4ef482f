// The way back through the menu, and the ways to its pages: each first closes whatever is open.
#include "engine/scene/application.h"
#include "game/backend/account/playfab_manager.h"
#include "game/framework/core/back_key.h"
#include "game/framework/services/analytics_manager.h"
#include "game/match/main_scene_connection.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/friends/friends.h"
#include "game/menu/home/home.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/options/options.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/shell/sidebar.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/shop.h"
#include "game/menu/shop/store_main_page.h"
#include "game/menu/social/leaderboards.h"
#include "game/menu/social/leagues.h"
#include "game/menu/social/profile.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/match_lobby.h"
#include "game/menu/squad/own_game.h"
#include "game/menu/store/store_popups.h"
#include "game/tournament/leaderboards_tournament.h"
#include "services/rooms/client.h"

namespace {

template <class Page>
bool IsOpen(const Ref<Page>& page) {
  return page && page->Owner().ActiveSelf();
}

enum class ThenHome { Ends, GoesOn };  // whether the way home leads on behind this page

// What is open, and how one leaves it.
struct WayBack {
  Ref<Component> page;
  std::function<void()> press;
  ThenHome then = ThenHome::Ends;

  bool Leads() const { return IsOpen(page); }
};

template <class Page>
WayBack BackFrom(const Ref<Page>& page, ThenHome then) {
  return {page, [page] { page->View().OnBtnBackClickEvent.Raise(); }, then};
}

// These lead back to where they were opened from, unless the player is on his way home.
template <class Page>
WayBack BackWithoutDetour(const Ref<Page>& page, bool direct) {
  const auto press = [page, direct] {
    if (direct) page->PreviousPage = nullptr;
    page->View().OnBtnBackClick();
  };
  return {page, press};
}

// What lies in front comes first.
std::vector<WayBack> WaysBack(const MenuHUDView& menu, bool home) {
  const auto closeSidebar = [&menu] { menu._sidebarMenuController->Close(); };
  const auto leaveShop = [&menu] {
    menu._shopController->PreviousPage = nullptr;
    menu._shopController->View().OnShopBtnBackClick();
  };
  const auto leaveLoadout = [&menu] { menu._loadoutController->View().OnEquipmentBtnBackClick(); };
  using enum ThenHome;
  std::vector<WayBack> ways{
      {menu._sidebarMenuController, closeSidebar, GoesOn},
      {menu._shopController, leaveShop, GoesOn},
      BackWithoutDetour(menu._storeMainPageController, true),
      BackWithoutDetour(menu._playerProfileController, home),
      BackWithoutDetour(menu.leaderboardsSurvivalController, home),
      BackFrom(menu._ownGameController, Ends),
      BackFrom(menu._leaguesController, Ends),
      BackFrom(menu._friendsController, Ends),
      BackFrom(menu._matchLobbyController, Ends),
      BackFrom(menu._leaderboardsController, GoesOn),
      {menu._loadoutController, leaveLoadout, GoesOn},
  };
  if (menu._loadoutController) {
    const EquipmentLoadoutView& loadout = menu._loadoutController->View();
    ways.push_back(BackFrom(loadout._customizationController, GoesOn));
    ways.push_back(BackFrom(loadout._weaponController, GoesOn));
    ways.push_back(BackFrom(loadout._meleeController, GoesOn));
    ways.push_back(BackFrom(loadout._armorController, GoesOn));
    ways.push_back(BackFrom(loadout._shoesController, GoesOn));
  }
  ways.push_back(BackFrom(menu.optionsController, GoesOn));
  ways.push_back(BackFrom(menu.leaderboardsTournamentController, GoesOn));
  ways.push_back({menu._homeController, [] {}});
  return ways;
}

}

void MenuHUDController::LeaveRoom() {
  if (!Rooms::InRoom()) return;
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ShowPending(true);
  Rooms::Leave();
}

void MenuHUDController::HandleBack(bool home, bool leaveRoom) {
  for (Ref<Component> left;;) {
    if (leaveRoom) LeaveRoom();
    const std::vector<WayBack> ways = WaysBack(View(), home);
    const auto way = std::find_if(ways.begin(), ways.end(), std::mem_fn(&WayBack::Leads));
    if (way == ways.end()) return Log::Write("TODO MenuHUDController.HandleBack()");
    if (way->page == left) return Log::Warning(left->Owner().Description() + " doesn't close");
    left = way->page;
    way->press();
    if (!home || way->then == ThenHome::Ends) return;
  }
}

// --- the buttons of the bar ---

void MenuHUDController::_OnEnable() {
  MenuHUDView& view = View();
  view.OnBtnBackClickEvent.Hear(this, &MenuHUDController::OnBackBtn);
  view.OnBtnPlayerInfoClickEvent.Hear(this, &MenuHUDController::OnPlayerInfoBtn);
  view.OnBtnStoreClickEvent.Hear(this, &MenuHUDController::OnStoreBtn);
  view.OnBtnShopClickEvent.Hear(this, &MenuHUDController::OnShopBtn);
  view.OnBtnLeaderboardClickEvent.Hear(this, &MenuHUDController::OnLeaderboardBtn);
  view.OnBtnMenuClickEvent.Hear(this, &MenuHUDController::OnMenuBtn);
  view.OnBtnAddGoldClickEvent.Hear(this, &MenuHUDController::OnBtnAddGold);
  view.OnBtnAddCreditsClickEvent.Hear(this, &MenuHUDController::OnBtnAddCredits);
  view.OnBtnStoreCurrencyClickEvent.Hear(this, &MenuHUDController::OnStoreCurrencyBtn);
  view.OnBtnOptionsClickEvent.Hear(this, &MenuHUDController::OnBtnOptionsClick);
  BackKey::Take(this, &MenuHUDController::OnBackKey);
  OnStorePreload();
}

void MenuHUDController::OnStorePreload() {
  if (!View()._shopController || std::exchange(View().FirstPreload, true)) return;
  if (const auto& market = View()._shopController->View()._blackMarketController) market->Preload();
}

// Whoever gathers a squad is asked before he leaves it; once he has agreed, the same button goes on.
bool MenuHUDController::CheckMatchLobby(void (MenuHUDController::*again)()) {
  return IsOpen(View()._matchLobbyController) &&
         AskFirst<PopupQuitLobbyView>([this, again] { (this->*again)(); });
}

void MenuHUDController::OnPlayerInfoBtn() {
  if (!View()._playerProfileController || CheckMatchLobby(&MenuHUDController::OnPlayerInfoBtn)) return;
  OnHomeBtn();
  View()._playerProfileController->Owner().SetActive(true);
}

void MenuHUDController::OnStoreBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnStoreBtn)) return;
  OnHomeBtn();
  View()._storeMainPageController->Owner().SetActive(true);
  AnalyticsManager::Instance()->TrackShopTap();
}

void MenuHUDController::OnShopBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnShopBtn)) return;
  OnHomeBtn();
  View()._shopController->Owner().SetActive(true);
  AnalyticsManager::Instance()->TrackShopTap();
}

void MenuHUDController::OnLeaderboardBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnLeaderboardBtn)) return;
  OnHomeBtn();
  View()._homeController->Owner().SetActive(false);
  auto& boards = *View()._leaderboardsController;
  boards.Owner().SetActive(true);
  boards.PreviousPage = &View()._leaguesController->View().Owner();
}

void MenuHUDController::OnMenuBtn() {
  if (!CheckMatchLobby(&MenuHUDController::OnMenuBtn)) View()._sidebarMenuController->Owner().SetActive(true);
}

static void AskForMoney(CurrencyType type) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupNotEnoughCurrencyView>();
  if (!popup) return;
  popup->CurCurrencyType = type;
  popup->Offer();
}
void MenuHUDController::OnBtnAddGold() {
  if (!CheckMatchLobby(&MenuHUDController::OnBtnAddGold)) AskForMoney(CurrencyType::Gold);
}
void MenuHUDController::OnBtnAddCredits() {
  if (!CheckMatchLobby(&MenuHUDController::OnBtnAddCredits)) AskForMoney(CurrencyType::Credits);
}

void MenuHUDController::OnStoreCurrencyBtn() {
  if (CheckMatchLobby(&MenuHUDController::OnStoreCurrencyBtn)) return;
  View().UpdatePlayerInfo();
  OnHomeBtn();
  View()._shopController->Owner().SetActive(true);
  View()._shopController->View().OnShopBtnCurrencyClick();
}

void MenuHUDController::OnBtnOptionsClick() {
  if (CheckMatchLobby(&MenuHUDController::OnBtnOptionsClick)) return;
  OnHomeBtn();
  View().optionsController->View().Owner().SetActive(true);
}
